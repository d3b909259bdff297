// What other cores do for an island. A job is a few numbers and views of the island's arrays; it allocates nothing.
#pragma once

#include "vehicle/damage_fx/deformation/topology.h"

inline constexpr float MINIMUM_PROJECTION_LENGTH = 1e-9f;  // m: a shorter vector has no direction
inline constexpr float MAXIMUM_SANE_SQR_DISTANCE = 1e12f;  // m² from the mesh's origin

// One physics step, by position-based dynamics with compliance: particles are pulled to their anchors, and keep their
// distances from each other. What goes beyond the yield moves anchors and rest lengths, and so becomes a dent.
struct IslandStepJob {
    std::span<Vector3> positions, previousPositions, anchors;
    std::span<const Vector3> authored;
    std::span<const ConstraintPair> pairs;
    std::span<float> restLengths;
    std::span<const int> batchStarts, batchCounts, batchStretchCounts;
    std::span<float> anchorLambdas, constraintLambdas;
    std::span<float> results;  // the speed of the fastest particle, m/s

    int substeps = 0, iterations = 0;
    float subDeltaTime = 0;
    float damping = 0;
    float anchorAlpha = 0, stretchAlpha = 0, bendAlpha = 0;  // compliance by the square of subDeltaTime
    float plasticYield = 0, plasticRate = 0;
    float maximumDamage = 0;
    bool applyPlasticity = false;

    void Execute() const;

    void Integrate() const;
    void ClearLambdas() const;
    void ProjectAnchors() const;
    void ProjectStretchBatches() const;
    void ProjectBendBatches() const;
    void ProjectDistanceConstraint(int constraint, float alpha) const;
    void ApplyPlasticity() const;
    void ClampToAuthored() const;
    float MeasurePeakSpeedAndRecover() const;  // a particle that has blown up begins anew at its undamaged place
};

// Moves each vertex as far as its particle has moved since the island was seeded.
struct IslandWriteBackJob {
    std::span<const Vector3> positions, buildPositions;
    std::span<const int> vertexParticles;
    std::span<const Vector3> vertexBuildPositions;
    std::span<Vector3> output;

    void Execute(size_t vertex) const;
};
