// How a mesh becomes particles and the constraints between them. Plain data in and out: any thread may do it.
#pragma once

#include "engine/math/vector.h"

inline constexpr float MINIMUM_REST_LENGTH = 1e-7f;  // m

struct ConstraintPair {
    int particleA = 0, particleB = 0;
};

struct BuildParams {
    float weldEpsilon = 0.0001f;  // m
    int maxParticlesPerMesh = 6000;

    static BuildParams Default() { return {}; }
    bool operator==(const BuildParams&) const = default;
};

// A cell of a grid.
struct CellKey {
    int x = 0, y = 0, z = 0;

    static CellKey At(Vector3 position, float inverseCellSize);
    std::array<CellKey, 27> Around() const;  // itself too
    uint32_t Hash() const;
    bool operator==(const CellKey&) const = default;
};
int FloorToCell(float value, float inverseCellSize);

// Copies of all that a build reads.
struct MeshBuildInput {
    std::vector<Vector3> authoredSnapshot, currentSnapshot;  // the undamaged and the present vertices
    std::vector<std::vector<uint32_t>> submeshTriangles;
    int vertexCount = 0;
    float weldEpsilon = 0;
    int maxParticlesPerMesh = 0;
    bool valid = false;
};

// A stretch constraint runs along an edge; a bend constraint crosses one, between the far corners of its two triangles.
struct Constraint {
    ConstraintPair pair;
    bool isBend = false;
};

// Constraints in batches within which no two share a particle. In each batch those of stretch come first.
struct ConstraintBatches {
    std::vector<ConstraintPair> sortedPairs;
    std::vector<int> batchStarts, batchCounts, batchStretchCounts;
};

struct IslandBlueprint : ConstraintBatches {
    std::vector<int> vertexToParticle;
    std::vector<float> sortedRestLengths;
    std::vector<Vector3> particlePositions, particleAuthored, vertexBuildPositions;
};

// Which group each member belongs to. Groups are numbered as they first occur.
struct Grouping {
    std::vector<int> groupOf;
    int count = 0;
};

// Vertices join the first particle whose first vertex is within epsilon.
Grouping WeldVertices(std::span<const Vector3> vertices, float epsilon);
// By the finest grid that has no more occupied cells than that.
Grouping BuildDecimationClusters(std::span<const Vector3> positions, int maxParticles);
int CountOccupiedCells(std::span<const Vector3> positions, Vector3 corner, float longestEdge, int resolution);
void AccumulateCentroids(std::span<const Vector3> vertices, std::span<const int> vertexToParticle, std::span<Vector3> centroids);

std::vector<Constraint> BuildConstraints(const std::vector<std::vector<uint32_t>>& triangles,
                                         std::span<const int> vertexToParticle);
Grouping ColorConstraints(std::span<const Constraint> constraints, int particleCount);
ConstraintBatches SortConstraintsByColor(std::span<const Constraint> constraints, const Grouping& colors);

std::optional<IslandBlueprint> BuildBlueprint(const MeshBuildInput& input);  // none of an invalid input
