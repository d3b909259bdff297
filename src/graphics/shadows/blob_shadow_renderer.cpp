#include "graphics/shadows/blob_shadow_renderer.h"

#include "engine/app/loop.h"
#include "engine/core/scratch.h"
#include "engine/render/drawing.h"
#include "engine/render/mesh.h"
#include "engine/render/mesh_builder.h"

namespace {

struct Blob {
    BlobShadowPose pose;
    float alpha;
};
[[clang::no_destroy]] std::vector<std::pair<Ref<Material>, std::vector<Blob>>> groups;

// The shader places its points by their texture coordinates; those within let it bend.
const Ref<Mesh>& Grid() {
    [[clang::no_destroy]] static const Ref<Mesh> grid = [] {
        constexpr int kDivisions = 4;
        MeshBuilder builder;
        builder.AddGrid(kDivisions, kDivisions,
                        [](float u, float v) { return MeshBuilder::Vertex{{0.5f - u, 0, 0.5f - v}, Vector3::Up(), {u, v}}; });
        const Ref<Mesh> mesh = New<Mesh>();
        builder.Fill(*mesh);
        return mesh;
    }();
    return grid;
}

// Each blob counts from its first corner, so that it lies steady far from the origin.
void DrawTogether(const Ref<Material>& material, std::span<const Blob> blobs) {
    static const PropertyId names[] = {"_C10", "_C01", "_C11", "_BlobNormal"};
    std::array<std::array<Vector4, BlobShadowInstancedRenderer::PerDraw>, std::size(names)> arrays;
    Scratch<Matrix> places;
    for (const auto& [pose, alpha] : blobs) {
        const size_t at = places.size();
        for (size_t corner = 1; corner < 4; ++corner) {
            const Vector3 away = pose.corners[corner] - pose.corners[0];
            arrays[corner - 1][at] = {away.x, away.y, away.z, alpha};
        }
        arrays[3][at] = {pose.normal.x, pose.normal.y, pose.normal.z, pose.sagitta};
        places.push_back(Matrix::Place(pose.corners[0], {}, Vector3::One()));
    }
    [[clang::no_destroy]] static PropertyValues values;
    for (size_t i = 0; i < arrays.size(); ++i) values.SetArray(names[i], std::span(arrays[i]).first(blobs.size()));
    Drawing::DrawMany(Grid(), 0, material, places, values);
}

void DrawAll() {
    const size_t most = BlobShadowInstancedRenderer::Instanced ? BlobShadowInstancedRenderer::PerDraw : 1;
    std::erase_if(groups, [](const auto& group) { return group.second.empty(); });
    for (auto& [material, blobs] : groups) {
        for (size_t first = 0; first < blobs.size(); first += most)
            DrawTogether(material, std::span(blobs).subspan(first, std::min(most, blobs.size() - first)));
        blobs.clear();
    }
}

const Loop::Part drawAll(Phase::Cameras, DrawAll, 1000);

}  // namespace

void BlobShadowInstancedRenderer::Submit(const Ref<Material>& material, const BlobShadowPose& pose, float alpha) {
    if (!material) return;
    auto group = std::ranges::find(groups, material, &decltype(groups)::value_type::first);
    if (group == groups.end()) group = groups.insert(group, {material, {}});
    if (group->second.size() < MaxPerBatch) group->second.push_back({pose, alpha});
}
