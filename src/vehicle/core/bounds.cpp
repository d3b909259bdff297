/*
 * Measures the meshes below an object. The box queries share one helper, which merges the boxes of
 * the enabled renderers in the axes that the given matrix sets; the search for the biggest mesh
 * compares the meshes' own boxes instead, without their scale in the scene.
 */
#include "vehicle/core/bounds.h"

#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"

namespace {

// The first box starts the result rather than an empty one at the origin, which would stretch it
// to there.
std::optional<Bounds> BoundsSeenThrough(const Matrix& view, const Transform& root) {
    std::optional<Bounds> all;
    for (const Ref<MeshRenderer>& renderer : root.object->GetAllInChildren<MeshRenderer>()) {
        if (!renderer->IsEnabled()) continue;
        const Bounds bounds = Moved(renderer->LocalBounds(), view * renderer->transform->World());
        if (all) all->Include(bounds);
        else all = bounds;
    }
    return all;
}

}  // namespace

std::optional<Bounds> Torvex_GetBounds::GetBounds(const Transform& root) { return BoundsSeenThrough(Matrix(), root); }

Vector3 Torvex_GetBounds::GetBoundsCenter(const Transform& root) { return GetBounds(root).value_or(Bounds()).center; }

// Taking the rotation out keeps the result the same while the object turns: a box of 4 by 2 m
// gives 2, but turned by 45 degrees in world axes it would give about 2.12.
float Torvex_GetBounds::MaxBoundsExtent(const Transform& root) {
    const Matrix unturned = Matrix::Place({}, root.Rotation().Inverse(), Vector3::One());
    const Vector3 extents = BoundsSeenThrough(unturned, root).value_or(Bounds()).extents;
    return std::max({extents.x, extents.y, extents.z});
}

Ref<MeshFilter> Torvex_GetBounds::GetBiggestMesh(const Transform& root) {
    Ref<MeshFilter> biggest;
    float longest = 0;
    for (const Ref<MeshFilter>& filter : root.object->GetAllInChildren<MeshFilter>()) {
        if (!filter->SharedMesh()) continue;
        const float diagonal = filter->SharedMesh()->GetBounds().extents.Length();
        // The first mesh is taken even with a diagonal of 0; of equal ones the first stays.
        if (biggest && diagonal <= longest) continue;
        longest = diagonal;
        biggest = filter;
    }
    return biggest;
}
