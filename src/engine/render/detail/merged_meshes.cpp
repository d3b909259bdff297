#include "engine/render/detail/merged_meshes.h"

Mesh& MergedMeshes::Finish() {
    constexpr size_t kMostKept = 16;
    auto found = std::ranges::find(kept, pieces, &Whole::pieces);
    if (found == kept.end()) {
        if (kept.size() < kMostKept) kept.emplace_back();
        found = kept.end() - 1;
        found->pieces = pieces;
        Merge(pieces, *found->mesh);
    }
    std::rotate(kept.begin(), found, found + 1);
    return *kept.front().mesh;
}

void MergedMeshes::Merge(const std::vector<Piece>& pieces, Mesh& into) {
    size_t count = 0;
    for (const Piece& piece : pieces) count += piece.mesh->Positions().size();
    const auto all = [&](auto partOf) {
        std::remove_cvref_t<decltype(partOf(into))> values;
        values.reserve(count);
        size_t end = 0;
        for (const Piece& piece : pieces) {
            values.insert(values.end(), partOf(*piece.mesh).begin(), partOf(*piece.mesh).end());
            values.resize(end += piece.mesh->Positions().size());
        }
        return values;
    };
    into.SetPositions(all([](const Mesh& mesh) -> auto& { return mesh.Positions(); }));
    into.SetNormals(all([](const Mesh& mesh) -> auto& { return mesh.Normals(); }));
    into.SetColors(all([](const Mesh& mesh) -> auto& { return mesh.Colors(); }));
    for (int channel = 0; channel < 6; ++channel)
        into.SetUvs(channel, all([&](const Mesh& mesh) -> auto& { return mesh.Uvs(channel); }));

    std::vector<Vector4> origins;
    origins.reserve(count);
    std::vector<uint32_t> indices;
    for (size_t i = 0; i < pieces.size(); ++i) {
        const Mesh& mesh = *pieces[i].mesh;
        for (const uint32_t index : mesh.Parts()[pieces[i].part].indices)
            indices.push_back(index + static_cast<uint32_t>(origins.size()));
        origins.insert(origins.end(), mesh.Positions().size(), {static_cast<float>(i), 0, 0, 0});
    }
    into.SetTangents(std::move(origins));
    into.SetPart(0, std::move(indices));
}
