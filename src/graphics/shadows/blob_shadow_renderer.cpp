#include "graphics/shadows/blob_shadow_renderer.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/core/scratch.h"
#include "engine/render/drawing.h"
#include "engine/render/mesh_builder.h"
#include "engine/render/texture.h"
#include "engine/text/format.h"

using Blobs = BlobShadowInstancedRenderer;

DESCRIBE_ENUM(BlobShadowInstancedRenderer::BlobDrawPath, Instanced, InstancedRightSized, NonInstanced);

namespace {

struct Blob {
    BlobShadowPose pose;
    float alpha;
};

struct BlobGroup {
    Ref<Material> material;
    std::vector<Blob> blobs;
    std::optional<std::pair<size_t, Blobs::BlobDrawPath>> logged;
};
[[clang::no_destroy]] std::vector<BlobGroup> groups;

Vector4 Padded(Vector3 v, float w = 0) { return {v.x, v.y, v.z, w}; }

void DrawTogether(const Ref<Material>& material, std::span<const Blob> blobs) {
    static const PropertyId corners[] = {"_C00", "_C10", "_C01", "_C11"}, normal("_BlobNormal"), parameters("_BlobParams");
    [[clang::no_destroy]] static PropertyValues values;
    const auto set = [&](PropertyId name, const auto& valueOf) {
        Scratch<Vector4> array;
        std::ranges::transform(blobs, std::back_inserter(array), valueOf);
        values.SetArray(name, array);
    };
    for (size_t i = 0; i < std::size(corners); ++i)
        set(corners[i], [i](const Blob& blob) { return Padded(blob.pose.corners[i]); });
    set(normal, [](const Blob& blob) { return Padded(blob.pose.normal, blob.pose.sagitta); });
    set(parameters, [](const Blob& blob) { return Vector4{1, blob.alpha, 0, 0}; });
    Scratch<Matrix> places;
    places.resize(blobs.size());
    Drawing::DrawMany(BlobShadowQuadMesh::Shared(), 0, material, places, values);
}

// Around their middles, with room for their corners.
Bounds BoundsOf(const std::vector<Blob>& blobs) {
    constexpr float kRoom = 6;  // m
    const auto middle = [](const Blob& blob) {
        const auto& [a, b, c, d] = blob.pose.corners;
        return (a + b + c + d) / 4;
    };
    Bounds bounds{middle(blobs.front()), Vector3::One() / 2};
    for (const Blob& blob : blobs) bounds.Include(middle(blob));
    return {bounds.center, bounds.extents + Vector3::One() * kRoom};
}

void LogGroup(BlobGroup& group) {
    const std::pair now(group.blobs.size(), Blobs::DrawPath);
    if (std::exchange(group.logged, now) == now) return;
    const auto text = [](Vector3 v) { return Format("({0:F1}, {1:F1}, {2:F1})", v.x, v.y, v.z); };
    const Ref<Texture> texture = group.material->GetTexture("_BaseMap");
    const Bounds bounds = BoundsOf(group.blobs);
    LogInfo(Format("BLOBDRAW path={0} mat='{1}' shader='{2}' tex={3} ", Blobs::DrawPath, group.material->name,
                   group.material->ShaderName(),
                   texture ? Format("{0} {1}x{2}", texture->name, texture->Width(), texture->Height()) : "NULL") +
            Format("instances={0} instancing={1} supported=True ", group.blobs.size(),
                   !group.material->GetShader()->Instanced().empty()) +
            Format("bounds={0}/{1} c00={2} alpha={3:F2} layer=0", text(bounds.center), text(bounds.Size()),
                   text(group.blobs.front().pose.corners[0]), group.blobs.front().alpha));
}

void DrawAll() {
    using enum Blobs::BlobDrawPath;
    const size_t most = Blobs::DrawPath == NonInstanced          ? 1
                        : Blobs::DrawPath == InstancedRightSized ? Blobs::SmallBatch
                                                                 : Blobs::MaxPerBatch;
    for (BlobGroup& group : groups) {
        if (Blobs::LogGroups && !group.blobs.empty()) LogGroup(group);
        for (size_t first = 0; first < group.blobs.size(); first += most)
            DrawTogether(group.material, std::span(group.blobs).subspan(first, std::min(most, group.blobs.size() - first)));
        group.blobs.clear();
    }
}

const Loop::Part drawAll(Phase::Cameras, DrawAll, 1000);

}  // namespace

void Blobs::Submit(const Ref<Material>& material, const BlobShadowPose& pose, float alpha) {
    if (!material) return;
    auto group = std::ranges::find(groups, material, &BlobGroup::material);
    if (group == groups.end()) group = groups.insert(group, {material});
    if (group->blobs.size() < MaxPerBatch) group->blobs.push_back({pose, alpha});
}

Ref<Material> BlobShadowMaterialCache::Get(const Material& model, const Ref<Texture>& texture, Color color,
                                           Vector4 tilingAndOffset) {
    static const PropertyId map("_BaseMap"), placing("_BaseMap_ST"), tint("_BaseColor");
    [[clang::no_destroy]] static std::vector<Ref<Material>> cache;
    for (const Ref<Material>& known : cache)
        if (known && known->GetTexture(map) == texture && known->GetColor(tint) == color &&
            known->GetVector(placing) == tilingAndOffset)
            return known;
    const Ref<Material> material = cache.emplace_back(model.Copy());
    material->name = "Blob Ground Fit (" + (texture ? texture->name : "no texture") + ")";
    material->SetTexture(map, texture);
    material->SetVector(placing, tilingAndOffset);
    material->SetColor(tint, color);
    return material;
}

const Ref<Mesh>& BlobShadowQuadMesh::Shared() {
    [[clang::no_destroy]] static const Ref<Mesh> grid = [] {
        MeshBuilder builder;
        builder.AddGrid(Divisions, Divisions, [](float u, float v) {
            return MeshBuilder::Vertex{{0.5f - u, 0, 0.5f - v}, Vector3::Up(), {u, v}};
        });
        const Ref<Mesh> mesh = New<Mesh>();
        mesh->name = "BlobShadowGrid";
        builder.Fill(*mesh);
        return mesh;
    }();
    return grid;
}
