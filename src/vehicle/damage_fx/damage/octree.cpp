/*
 * Finds the vertex nearest to a point by searching boxes within boxes. Insert walks down to a leaf
 * and splits it when it is too full; FindNearestVertex walks the same tree and skips boxes that
 * can't hold anything nearer. Both the tree and a plain scan use NearestVertexSearch, which
 * carries the best result from one group of vertices to the next.
 */
#include "vehicle/damage_fx/damage/octree.h"

#include "engine/render/mesh_filter.h"

namespace {

float SquaredDistanceToBox(const Bounds& box, Vector3 point) { return (box.ClosestPoint(point) - point).LengthSquared(); }

void Visit(const Torvex_OctreeNode& node, NearestVertexSearch& search) {
    search.Consider(node.vertices);
    // A box no nearer than the best vertex so far can't improve on it, so its whole branch is left
    // out.
    for (const Torvex_OctreeNode& child : node.children)
        if (SquaredDistanceToBox(child.bounds, search.point) < search.bestSquaredDistance) Visit(child, search);
}

}  // namespace

NearestVertexSearch& NearestVertexSearch::Consider(std::span<const Vector3> vertices) {
    for (const Vector3 vertex : vertices)
        if (const float squared = (vertex - point).LengthSquared(); squared < bestSquaredDistance) {
            bestSquaredDistance = squared;
            best = vertex;
        }
    return *this;
}

Torvex_Octree::Torvex_Octree(const MeshFilter& meshFilter) : Torvex_Octree(meshFilter.SharedMesh()->GetBounds()) {}

void Torvex_Octree::Insert(Torvex_OctreeNode& node, Vector3 point, int depth) {
    if (!node.IsLeaf()) {
        // A box that contains the point has the distance 0, and the first of the nearest wins.
        const auto distance = [&](const Torvex_OctreeNode& child) { return SquaredDistanceToBox(child.bounds, point); };
        return Insert(*std::ranges::min_element(node.children, {}, distance), point, depth + 1);
    }
    node.vertices.push_back(point);
    // The depth limit ends the splitting when many vertices share one position and no box could
    // separate them.
    if (std::ssize(node.vertices) <= maxVerticesPerNode || depth >= maxDepth) return;
    Subdivide(node);
    // The node has children now, so the same call passes each vertex on to one of them at depth +
    // 1.
    for (const Vector3 vertex : std::exchange(node.vertices, {})) Insert(node, vertex, depth);
}

void Torvex_Octree::Subdivide(Torvex_OctreeNode& node) {
    const Vector3 half = node.bounds.extents / 2;
    node.children.clear();
    for (int i = 0; i < 8; ++i) {
        // The three bits of i choose the sides of x, y and z: 5 is binary 101 and gives +x, -y,
        // +z.
        const auto side = [i](int bit) { return i & bit ? 1.f : -1.f; };
        node.children.push_back({{node.bounds.center + Vector3{side(1), side(2), side(4)} * half, half}});
    }
}

Vector3 Torvex_Octree::FindNearestVertex(Vector3 point) const {
    NearestVertexSearch search{point};
    Visit(root, search);
    return search.best;
}
