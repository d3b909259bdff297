#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"

// Finds the lane on which a car goes on when its own one ends. Lanes are lists of points in the world.
class LaneEndContinuationFinder {
public:
    // True with the waypoint near the end whose lane runs most nearly the same way and is long enough from there on.
    static bool TryFind(const List<List<Vector3>>& lanes, int currentLaneIndex, Vector3 endPoint, Vector3 approachDirection,
                        float maxDistance, float sameDirectionMinDot, int& foundLaneIndex, int& foundWaypointIndex);

    static float RequiredRemainingLength(float maxDistance) { return 2 * maxDistance; }
    static float RemainingLength(const List<Vector3>& lane, int fromIndex);
    static Vector3 GetDirectionAtIndex(const List<Vector3>& lane, int index);  // as long as its segment
};
