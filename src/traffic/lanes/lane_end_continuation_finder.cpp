#include "traffic/lanes/lane_end_continuation_finder.h"

#include "traffic/lanes/flat_geometry.h"

bool LaneEndContinuationFinder::TryFind(const List<List<Vector3>>& lanes, int currentLaneIndex, Vector3 endPoint,
                                        Vector3 approachDirection, float maxDistance, float sameDirectionMinDot,
                                        int& foundLaneIndex, int& foundWaypointIndex) {
    foundLaneIndex = -1;
    foundWaypointIndex = 0;
    if (currentLaneIndex < 0 || !HasFlatDirection(approachDirection)) return false;

    const Vector3 approach = FlatDirection(approachDirection);
    float bestScore = sameDirectionMinDot;
    for (int laneIndex = 0; laneIndex < lanes.Count(); ++laneIndex) {
        const List<Vector3>& lane = lanes[laneIndex];
        if (laneIndex == currentLaneIndex || lane.Count() < 2) continue;
        for (int i = 0; i < lane.Count(); ++i) {
            if (Distance(lane[i], endPoint) >= maxDistance) continue;
            if (RemainingLength(lane, i) < RequiredRemainingLength(maxDistance)) continue;
            const Vector3 direction = GetDirectionAtIndex(lane, i);
            if (!HasFlatDirection(direction)) continue;
            const float score = Dot(approach, FlatDirection(direction));
            if (score <= bestScore) continue;
            bestScore = score;
            foundLaneIndex = laneIndex;
            foundWaypointIndex = i;
        }
    }
    return foundLaneIndex >= 0;
}

float LaneEndContinuationFinder::RemainingLength(const List<Vector3>& lane, int fromIndex) {
    float length = 0;
    for (int i = fromIndex; i + 1 < lane.Count(); ++i) length += Distance(lane[i], lane[i + 1]);
    return length;
}

Vector3 LaneEndContinuationFinder::GetDirectionAtIndex(const List<Vector3>& lane, int index) {
    return index + 1 < lane.Count() ? lane[index + 1] - lane[index] : lane[index] - lane[index - 1];
}
