/*
 * Finds where a finish belongs when a route gives a length instead of a point. It picks a lane
 * below the given root, starts at the waypoint nearest to the start, and walks the lane until the
 * distance is used up.
 */
#include "race/scene_scripts/track_finish_resolver.h"

#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/lanes/lane_waypoints.h"

Ref<Transform> TrackFinishResolver::FindLongestLane(const Ref<Transform>& laneRoot) {
    List<Ref<Transform>> lanes;
    LaneRootLanes::Collect(laneRoot, lanes);
    if (lanes.empty()) return {};
    // Longest means most waypoints, not most metres. On a tie the first lane collected wins.
    return *std::ranges::max_element(lanes, {}, [](const Ref<Transform>& lane) { return LaneWaypoints::Of(lane).Count(); });
}

int TrackFinishResolver::FindNearestWaypointIndex(const Ref<Transform>& lane, Vector3 start) {
    const List<Vector3> points = LaneWaypoints::Of(lane).All();
    return static_cast<int>(std::ranges::min_element(points, {}, [&](Vector3 point) { return Distance(point, start); }) -
                            points.begin());
}

bool TrackFinishResolver::Resolve(const Ref<Transform>& laneRoot, Vector3 start, float targetDistance, Vector3& position,
                                  Quaternion& rotation) {
    // Set before anything can fail, so the caller gets the start and no turn along with false.
    position = start;
    rotation = {};
    const Ref<Transform> lane = FindLongestLane(laneRoot);
    const List<Vector3> points = lane ? LaneWaypoints::Of(lane).All() : List<Vector3>();
    if (points.size() < 2) return false;

    float left = targetDistance;
    for (int i = FindNearestWaypointIndex(lane, start); i + 1 < points.Count(); ++i) {
        const float length = Distance(points[i], points[i + 1]);
        rotation = Quaternion::LookRotation(points[i + 1] - points[i]);
        // The finish lies on this stretch. For 60 m over stretches of 40 m each, the first leaves
        // 20, and the second puts the finish halfway along.
        if (length >= left) {
            position = Lerp(points[i], points[i + 1], InverseLerp(0, length, left));
            return true;
        }
        left -= length;
    }
    // The lane ended too soon, so its last waypoint serves, facing along the last stretch walked.
    // This still counts as resolved.
    position = points.back();
    LogWarning(
        Format("[TrackFinishResolver] targetDistance ({0}m) lane uzunluğunu aştı. Son waypoint kullanıldı.", targetDistance));
    return true;
}
