#pragma once

#include "vehicle/damage_fx/deformation/topology.h"

// Finds the particles around a point without asking all of them. The cells of a grid share a table of buckets.
class ParticleHash {
public:
    static constexpr int MINIMUM_HASH_BUCKETS = 16, MAXIMUM_HASH_BUCKETS = 65536;

    ParticleHash() = default;
    explicit ParticleHash(int particleCount);

    // Sorts them anew only when the cell size or the version of the positions is another one.
    void EnsureSpatialHash(std::span<const Vector3> positions, int version, float cellSize);
    // Each particle within one cell's size of the point, and some more; none twice.
    void VisitAround(Vector3 point, const std::function<void(int particle)>& visit);

    int BucketCount() const { return static_cast<int>(bucketCursors.size()); }
    int64_t Bytes() const;

    int visitCounter = 0;  // the stamp of the last visit

private:
    void BuildSpatialHash(std::span<const Vector3> positions);
    int BucketOf(CellKey cell) const { return static_cast<int>(cell.Hash() & (bucketCursors.size() - 1)); }
    int NextVisitStamp();

    std::vector<int> bucketStarts, bucketCursors;
    std::vector<int> particleIndices;  // by bucket
    std::vector<int> visitStamps;      // by particle
    float builtCellSize = 0;
    int builtVersion = -1;
};
