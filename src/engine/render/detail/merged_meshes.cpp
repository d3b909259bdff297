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
    Mesh::Lists all = into.TakeLists();
    const auto join = [&](auto& values, auto partOf) {
        values.clear();
        if (std::ranges::all_of(pieces, [&](const Piece& piece) { return partOf(*piece.mesh).empty(); })) return;
        size_t end = 0;
        for (const Piece& piece : pieces) {
            values.insert(values.end(), partOf(*piece.mesh).begin(), partOf(*piece.mesh).end());
            values.resize(end += piece.mesh->Positions().size());
        }
    };
    join(all.positions, [](const Mesh& mesh) -> auto& { return mesh.Positions(); });
    join(all.normals, [](const Mesh& mesh) -> auto& { return mesh.Normals(); });
    join(all.colors, [](const Mesh& mesh) -> auto& { return mesh.Colors(); });
    for (int channel = 0; channel < std::ssize(all.uvs); ++channel)
        join(all.uvs[static_cast<size_t>(channel)], [&](const Mesh& mesh) -> auto& { return mesh.Uvs(channel); });

    all.tangents.clear(), all.indices.clear();
    for (size_t i = 0; i < pieces.size(); ++i) {
        const Mesh& mesh = *pieces[i].mesh;
        for (const uint32_t index : mesh.Parts()[pieces[i].part].indices)
            all.indices.push_back(index + static_cast<uint32_t>(all.tangents.size()));
        all.tangents.insert(all.tangents.end(), mesh.Positions().size(), {static_cast<float>(i), 0, 0, 0});
    }
    into.SetLists(std::move(all));
}
