#pragma once

#include "engine/objects/transform.h"

// Finds the place that lies so far along the road from a start.
class TrackFinishResolver {
public:
    static Ref<Transform> FindLongestLane(const Ref<Transform>& laneRoot);  // by its number of points
    static int FindNearestWaypointIndex(const Ref<Transform>& lane, Vector3 start);
    // Where the lane ends sooner, that is the finish. Without a lane: false, and the start.
    static bool Resolve(const Ref<Transform>& laneRoot, Vector3 start, float targetDistance, Vector3& position,
                        Quaternion& rotation);
};
