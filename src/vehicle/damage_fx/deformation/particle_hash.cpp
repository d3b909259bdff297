/*
 * Sorts particles into buckets by counting, then visits those in the cells around a point.
 * EnsureSpatialHash has to run before VisitAround, which relies on its cell size and bucket
 * bounds. As cells may share a bucket, stamps keep a particle from being visited twice.
 */
#include "vehicle/damage_fx/deformation/particle_hash.h"

#include <bit>

// A power of two lets BucketOf mask the hash: 100 particles get 128 buckets. The positions hashed
// later must not outnumber particleCount.
ParticleHash::ParticleHash(int particleCount)
    : bucketCursors(std::bit_ceil<unsigned>(Clamp(particleCount, MINIMUM_HASH_BUCKETS, MAXIMUM_HASH_BUCKETS))),
      particleIndices(particleCount), visitStamps(particleCount) {
    bucketStarts.resize(bucketCursors.size() + 1);
}

int64_t ParticleHash::Bytes() const {
    return (bucketStarts.size() + bucketCursors.size() + particleIndices.size() + visitStamps.size()) * sizeof(int);
}

void ParticleHash::EnsureSpatialHash(std::span<const Vector3> positions, int version, float cellSize) {
    if (version == builtVersion && cellSize == builtCellSize) return;
    builtVersion = version;
    builtCellSize = cellSize;
    BuildSpatialHash(positions);
}

void ParticleHash::BuildSpatialHash(std::span<const Vector3> positions) {
    const auto bucketAt = [this](Vector3 position) { return BucketOf(CellKey::At(position, 1 / builtCellSize)); };
    std::ranges::fill(bucketCursors, 0);
    for (const Vector3 position : positions) ++bucketCursors[bucketAt(position)];
    // Counts of 2, 0, 3 become starts of 0, 2, 2, 5; the extra entry ends the last bucket.
    std::inclusive_scan(bucketCursors.begin(), bucketCursors.end(), bucketStarts.begin() + 1);
    std::copy_n(bucketStarts.begin(), bucketCursors.size(), bucketCursors.begin());
    for (int i = 0; i < std::ssize(positions); ++i) particleIndices[bucketCursors[bucketAt(positions[i])]++] = i;
}

int ParticleHash::NextVisitStamp() {
    // Starting over before the counter overflows needs cleared stamps, or old ones would pass for
    // new visits.
    if (visitCounter >= INT_MAX - 1) {
        std::ranges::fill(visitStamps, 0);
        visitCounter = 0;
    }
    return ++visitCounter;
}

void ParticleHash::VisitAround(Vector3 point, const std::function<void(int)>& visit) {
    const int stamp = NextVisitStamp();
    for (const CellKey cell : CellKey::At(point, 1 / builtCellSize).Around()) {
        const int bucket = BucketOf(cell);
        for (int at = bucketStarts[bucket]; at < bucketStarts[bucket + 1]; ++at)
            if (const int particle = particleIndices[at]; std::exchange(visitStamps[particle], stamp) != stamp) visit(particle);
    }
}
