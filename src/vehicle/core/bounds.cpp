#include "vehicle/core/bounds.h"

#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"

std::optional<Bounds> Torvex_GetBounds::GetBounds(const Transform& root) {
    std::optional<Bounds> all;
    for (const Ref<MeshRenderer>& renderer : root.object->GetAllInChildren<MeshRenderer>()) {
        if (!renderer->IsEnabled()) continue;
        if (all) all->Include(renderer->GetBounds());
        else all = renderer->GetBounds();
    }
    return all;
}

Vector3 Torvex_GetBounds::GetBoundsCenter(const Transform& root) { return GetBounds(root).value_or(Bounds()).center; }

float Torvex_GetBounds::MaxBoundsExtent(Transform& root) {
    const Quaternion rotation = root.Rotation();
    root.SetRotation({});
    const Vector3 extents = GetBounds(root).value_or(Bounds()).extents;
    root.SetRotation(rotation);
    return std::max({extents.x, extents.y, extents.z});
}

Ref<MeshFilter> Torvex_GetBounds::GetBiggestMesh(const Transform& root) {
    Ref<MeshFilter> biggest;
    float longest = 0;
    for (const Ref<MeshFilter>& filter : root.object->GetAllInChildren<MeshFilter>()) {
        if (!filter->SharedMesh()) continue;
        const float diagonal = filter->SharedMesh()->GetBounds().extents.Length();
        if (biggest && diagonal <= longest) continue;
        longest = diagonal;
        biggest = filter;
    }
    return biggest;
}
