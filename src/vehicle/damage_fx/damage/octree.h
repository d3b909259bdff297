#pragma once

#include "engine/math/shapes.h"

class MeshFilter;

struct Torvex_OctreeNode {
    Bounds bounds;
    std::vector<Vector3> vertices;            // only leaves have any
    std::vector<Torvex_OctreeNode> children;  // eight, or none

    bool IsLeaf() const { return children.empty(); }
};

// Points in a mesh's space, sorted into boxes so that the nearest one is found without asking all of them.
class Torvex_Octree {
public:
    explicit Torvex_Octree(const Bounds& bounds) : root{bounds} {}
    explicit Torvex_Octree(const MeshFilter& meshFilter);

    Torvex_OctreeNode root;
    int maxDepth = 20;
    int maxVerticesPerNode = 5000;

    void Insert(Vector3 point) { Insert(root, point, 0); }  // one outside the root goes into the nearest box
    static void Subdivide(Torvex_OctreeNode& node);
    Vector3 FindNearestVertex(Vector3 point) const;  // zero when there is none

private:
    void Insert(Torvex_OctreeNode& node, Vector3 point, int depth);
};

// The nearest so far of the vertices that it was shown; of equally near ones the first.
struct NearestVertexSearch {
    Vector3 point;
    Vector3 best;
    float bestSquaredDistance = INFINITY;

    NearestVertexSearch& Consider(std::span<const Vector3> vertices);
};
