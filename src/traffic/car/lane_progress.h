// Where along its lane a traffic car is.
#pragma once

#include <cfloat>

#include "engine/core/list.h"
#include "engine/math/vector.h"

class TrafficMergedLane;

// A lane by the distance along it. It is worked out once, and shared by all its cars.
struct LaneRuntimeCache {
    List<Vector3> WaypointPositions;
    List<float> Distances;  // m, at each waypoint
    float TotalLength = 0;

    explicit LaneRuntimeCache(const List<Vector3>& waypoints);
    static std::shared_ptr<const LaneRuntimeCache> Of(const TrafficMergedLane& lane);
    static void ClearAll();

    int SegmentCount() const { return WaypointPositions.Count() - 1; }
    Vector3 SegmentVector(int segment) const { return WaypointPositions[segment + 1] - WaypointPositions[segment]; }
    int SegmentAt(float distance) const;  // a waypoint belongs to the segment that ends there

    struct Sample {
        Vector3 point;
        Vector3 direction;  // zero where waypoints fall together
    };
    Sample At(float distance) const;

    // Seen from above.
    struct Nearest {
        int segment = -1;
        float distance = 0;         // m along the lane
        float offsetSqr = FLT_MAX;  // m² from it
    };
    Nearest FindNearest(Vector3 point, int firstSegment, int lastSegment) const;
};

// A distance that runs on smoothly, also where the car cuts a corner or is pushed aside.
class LaneProgress {
public:
    float stablePathReprojectDistance = 12;    // m: it jumps when the car is further off
    float stablePathCatchupSpeed = 45;         // m/s
    float stablePathBackwardTolerance = 1.5f;  // m of disagreement that do not count

    void Follow(const TrafficMergedLane* lane);  // or none; the distance is unknown until it is seeded
    bool Follows(const TrafficMergedLane& lane) const;
    const LaneRuntimeCache* Lane() const { return cache.get(); }
    std::optional<float> Distance() const { return stablePathDistance; }

    void SeedFromWaypoint(int waypoint);
    void SeedFromPosition(Vector3 position);
    float Advance(Vector3 position, float speed, float seconds);  // once in each step

private:
    float GetNearestDistanceAlongCurrentLane(Vector3 position, float travel);

    uint64_t laneId = 0;
    std::shared_ptr<const LaneRuntimeCache> cache;
    std::optional<float> stablePathDistance;
    int cachedNearestSegmentIndex = -1;
};
