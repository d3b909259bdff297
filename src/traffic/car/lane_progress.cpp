/*
 * Measures a lane once as running distances, and keeps for a car one distance along it that moves
 * on with its speed. Follow picks the lane and forgets the distance, a seed gives a new one, and
 * Advance then carries it forward, corrected by the car's real position. Advance needs a lane with
 * waypoints.
 */
#include "traffic/car/lane_progress.h"

#include "engine/members/describe.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/spawning/traffic_merged_lane.h"

DESCRIBE(LaneProgress) {
    FIELD(stablePathReprojectDistance);
    FIELD(stablePathCatchupSpeed);
    FIELD(stablePathBackwardTolerance);
}

namespace {
[[clang::no_destroy]] std::unordered_map<uint64_t, std::shared_ptr<const LaneRuntimeCache>> laneCaches;  // by the lane's id
}

LaneRuntimeCache::LaneRuntimeCache(const List<Vector3>& waypoints) : WaypointPositions(waypoints) {
    if (!waypoints.empty()) Distances.push_back(0);
    for (int i = 0; i < SegmentCount(); ++i) {
        // Pieces of up to 1 cm add no length, yet still get an entry, so Distances keeps the same
        // indices as the waypoints.
        if (const float length = SegmentVector(i).Length(); length > 0.01f) TotalLength += length;
        Distances.push_back(TotalLength);
    }
}

std::shared_ptr<const LaneRuntimeCache> LaneRuntimeCache::Of(const TrafficMergedLane& lane) {
    std::shared_ptr<const LaneRuntimeCache>& cache = laneCaches[lane.Id()];
    // A changed number of waypoints is what causes a new measurement. Cars that still hold the
    // earlier one keep it alive through their own pointer.
    if (!cache || cache->WaypointPositions.size() != lane.waypoints.size())
        cache = std::make_shared<LaneRuntimeCache>(lane.waypoints);
    return cache;
}

void LaneRuntimeCache::ClearAll() { laneCaches.clear(); }

int LaneRuntimeCache::SegmentAt(float distance) const {
    const float* first = Distances.data();
    // Finds the first waypoint at or beyond the distance, and steps back to the segment before it.
    // With waypoints at 0, 10 and 20, a distance of 10 gives segment 0 and 10.5 gives segment 1; 0
    // and 25 are clamped to the first and the last.
    const auto end = static_cast<int>(std::lower_bound(first, first + Distances.size(), distance) - first);
    return Clamp(end - 1, 0, std::max(SegmentCount() - 1, 0));
}

LaneRuntimeCache::Sample LaneRuntimeCache::At(float distance) const {
    if (SegmentCount() < 1) return {WaypointPositions[0], {}};
    const int segment = SegmentAt(distance);
    const float from = Distances[segment], to = Distances[segment + 1];
    const Vector3 vector = SegmentVector(segment);
    return {WaypointPositions[segment] + vector * InverseLerp(from, to, distance), to > from ? vector / (to - from) : Vector3()};
}

LaneRuntimeCache::Nearest LaneRuntimeCache::FindNearest(Vector3 point, int firstSegment, int lastSegment) const {
    Nearest best;
    // Bounds may lie outside the lane. If no segment is left, the result keeps its huge offset,
    // which tells the caller that nothing was found.
    for (int i = std::max(firstSegment, 0); i <= std::min(lastSegment, SegmentCount() - 1); ++i) {
        const Vector3 start = WaypointPositions[i], vector = SegmentVector(i);
        if (!HasFlatDirection(vector)) continue;
        const float share = NearestShare(start, vector, point);
        const float offsetSqr = FlatLengthSqr(start + vector * share - point);
        if (offsetSqr < best.offsetSqr) best = {i, Lerp(Distances[i], Distances[i + 1], share), offsetSqr};
    }
    return best;
}

void LaneProgress::Follow(const TrafficMergedLane* lane) {
    const bool usable = lane && !lane->waypoints.empty();
    laneId = lane ? lane->Id() : 0;
    cache = usable ? LaneRuntimeCache::Of(*lane) : nullptr;
    stablePathDistance.reset();
    cachedNearestSegmentIndex = -1;
}

bool LaneProgress::Follows(const TrafficMergedLane& lane) const {
    // Also turns false when the lane's waypoints have changed in number since Follow.
    return cache && laneId == lane.Id() && cache->WaypointPositions.size() == lane.waypoints.size();
}

void LaneProgress::SeedFromWaypoint(int waypoint) {
    if (!cache) return;
    stablePathDistance = cache->Distances[Clamp(waypoint, 0, cache->SegmentCount())];
    cachedNearestSegmentIndex = -1;
}

void LaneProgress::SeedFromPosition(Vector3 position) {
    if (cache) stablePathDistance = GetNearestDistanceAlongCurrentLane(position, 0);
}

float LaneProgress::GetNearestDistanceAlongCurrentLane(Vector3 position, float travel) {
    LaneRuntimeCache::Nearest nearest;
    if (stablePathDistance) {
        // Looking near the last distance first keeps the car from jumping to another stretch of
        // the lane that passes close by. At 100 m with 0.3 m of travel, the stretch from 87.7 to
        // 112.3 m is searched, plus a segment on either side.
        const int anchor = cachedNearestSegmentIndex >= 0 ? cachedNearestSegmentIndex : cache->SegmentAt(*stablePathDistance);
        const float window = stablePathReprojectDistance + travel;
        nearest = cache->FindNearest(position, std::min(cache->SegmentAt(*stablePathDistance - window), anchor) - 1,
                                     std::max(cache->SegmentAt(*stablePathDistance + window), anchor) + 1);
    }
    // Reached when the car is too far from that stretch, and also before any seed, as the offset
    // is then still at its largest value.
    if (nearest.offsetSqr > stablePathReprojectDistance * stablePathReprojectDistance)
        nearest = cache->FindNearest(position, 0, cache->SegmentCount() - 1);
    cachedNearestSegmentIndex = nearest.segment;
    return nearest.distance;
}

float LaneProgress::Advance(Vector3 position, float speed, float seconds) {
    const float travel = speed * seconds;
    float distance = GetNearestDistanceAlongCurrentLane(position, travel);
    if (stablePathDistance) {
        const float predicted = *stablePathDistance + travel, ahead = distance - predicted;
        // Small disagreement leaves the prediction as it is, and a car lagging behind is not
        // pulled back. From 100 m at 15 m/s for 0.02 s the prediction is 100.3; a nearest place at
        // 103 draws it on by at most 0.9, to 101.2. Beyond the limit the nearest place is taken at
        // once.
        if (std::abs(ahead) <= std::max(stablePathReprojectDistance, stablePathBackwardTolerance)) {
            const float catchUp = ahead > stablePathBackwardTolerance ? std::max(stablePathCatchupSpeed, 0.f) * seconds : 0;
            distance = MoveTowards(predicted, distance, catchUp);
        }
    }
    stablePathDistance = Clamp(distance, 0, cache->TotalLength);
    return *stablePathDistance;
}
