/*
 * Makes, clears and reads the waypoints under a lane, and does the arithmetic on plain lists of
 * positions that goes with them.
 */
#include "traffic/authoring/waypoint_objects.h"

#include "engine/text/parse.h"
#include "traffic/lanes/lane_end_continuation_finder.h"

Transform& AddWaypoint(Transform& lane, Vector3 position, Quaternion rotation) {
    Transform& waypoint = *SceneObject::Make(Format("WP_{0}", lane.ChildCount()), &lane)->transform;
    waypoint.SetPose(position, rotation);
    return waypoint;
}

void RemoveChildren(const Transform& parent) {
    while (parent.ChildCount() > 0) DestroyNow(parent.Children().back()->object);
}

// Reads back the number that AddWaypoint writes: "WP_12" gives 12. A name without a number gets a
// value that sorts behind the others.
int GetWaypointIndex(std::string_view name) {
    const size_t mark = name.rfind('_');
    return (mark == name.npos ? std::nullopt : ParseInteger<int>(name.substr(mark + 1))).value_or(INT_MAX);
}

List<Vector3> PositionsOf(const List<Ref<Transform>>& things) {
    List<Vector3> positions;
    // Empty references are left out, so places in the two lists may differ.
    for (const Ref<Transform>& thing : things)
        if (thing) positions.push_back(thing->Position());
    return positions;
}

Vector3 TangentAt(const List<Vector3>& points, int index) {
    return points.Count() < 2 ? Vector3::Zero() : LaneEndContinuationFinder::GetDirectionAtIndex(points, index);
}

List<Vector3> EvenlySpaced(const List<Vector3>& line, float step, float shortest, float endTolerance) {
    if (line.empty()) return {};
    List<Vector3> points = {line.front()};
    // What remains of a step is carried across corners. With a step of 2 and pieces of 3 and 4,
    // points fall at 0, 2, 4 and 6. The step must be above zero for the inner loop to end.
    float untilNext = step;
    for (int i = 1; i < line.Count(); ++i) {
        const float length = Distance(line[i - 1], line[i]);
        if (length < shortest) continue;
        for (; untilNext <= length; untilNext += step) points.push_back(Lerp(line[i - 1], line[i], untilNext / length));
        untilNext -= length;
    }
    if (Distance(points.back(), line.back()) >= endTolerance) points.push_back(line.back());
    return points;
}
