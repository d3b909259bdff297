/*
 * Adds up the triangles of the renderers' meshes, skipping those without one.
 */
#include "bench/triangles.h"

#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"

int64_t TrianglesOf(const List<Ref<Renderer>>& renderers) {
    int64_t triangles = 0;
    for (const Ref<Renderer>& renderer : renderers) {
        const auto filter = renderer ? renderer->Get<MeshFilter>() : nullptr;
        if (!filter || !filter->SharedMesh()) continue;
        // Three indices make a triangle: 36 give 12. The larger of count and list size is used.
        for (const Mesh::Part& part : filter->SharedMesh()->Parts())
            triangles += std::max<int64_t>(part.count, std::ssize(part.indices)) / 3;
    }
    return triangles;
}
