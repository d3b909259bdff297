#include "engine/render/detail/merged_meshes.h"

Mesh& MergedMeshes::Finish() {
    if (pieces != merged) Merge();
    return *whole;
}

void MergedMeshes::Merge() {
    merged = pieces;
    const auto all = [&](auto partOf) {
        std::remove_cvref_t<decltype(partOf(*whole))> values;
        size_t count = 0;
        for (const Piece& piece : pieces) {
            values.insert(values.end(), partOf(*piece.mesh).begin(), partOf(*piece.mesh).end());
            values.resize(count += piece.mesh->Positions().size());
        }
        return values;
    };
    whole->SetPositions(all([](const Mesh& mesh) -> auto& { return mesh.Positions(); }));
    whole->SetNormals(all([](const Mesh& mesh) -> auto& { return mesh.Normals(); }));
    whole->SetColors(all([](const Mesh& mesh) -> auto& { return mesh.Colors(); }));
    for (int channel = 0; channel < 6; ++channel)
        whole->SetUvs(channel, all([&](const Mesh& mesh) -> auto& { return mesh.Uvs(channel); }));

    std::vector<Vector4> origins;
    std::vector<uint32_t> indices;
    for (size_t i = 0; i < pieces.size(); ++i) {
        const Mesh& mesh = *pieces[i].mesh;
        for (const uint32_t index : mesh.Parts()[pieces[i].part].indices)
            indices.push_back(index + static_cast<uint32_t>(origins.size()));
        origins.insert(origins.end(), mesh.Positions().size(), {static_cast<float>(i), 0, 0, 0});
    }
    whole->SetTangents(std::move(origins));
    whole->SetPart(0, std::move(indices));
}
