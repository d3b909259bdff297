#include "race/police/emergency_lane_detector.h"

#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/lanes/lane_waypoints.h"

EmergencyLaneDetector::EmergencyLaneDetector(List<Line> lines, float edgeOffset, float maxEdgeOffset)
    : edgeOffset(edgeOffset), maxEdgeOffset(std::max(edgeOffset, maxEdgeOffset)) {
    for (Line& line : lines) lanes.push_back({std::move(line)});
}

std::optional<EmergencyLaneDetector> EmergencyLaneDetector::CreateFromScene(float edgeOffset, float maxEdgeOffset) {
    List<Ref<Transform>> sceneLanes;
    LaneRootLanes::Collect(LaneRootLanes::FindRoot(), sceneLanes);
    List<Line> lines;
    for (const Ref<Transform>& lane : sceneLanes) {
        Line line;
        for (const Vector3 point : LaneWaypoints::Of(lane).All())
            if (line.empty() || Distance(line.back(), {point.x, point.z}) >= MinSegmentLength) line.push_back({point.x, point.z});
        if (line.size() >= 2) lines.push_back(std::move(line));
    }
    if (lines.empty()) return std::nullopt;
    return EmergencyLaneDetector(std::move(lines), edgeOffset, maxEdgeOffset);
}

bool EmergencyLaneDetector::IsInEmergencyLane(Vector3 position, Vector3 heading) {
    if (heading.Flat().LengthSquared() < 0.0001f) return false;
    const Vector2 point{position.x, position.z}, direction = Vector2{heading.x, heading.z}.Normalized();
    const bool isNearLastTest = lastPosition && Distance(*lastPosition, point) <= RelocateDistance;
    lastPosition = point;

    std::optional<float> least;
    for (Lane& lane : lanes) {
        lane.cursor = isNearLastTest ? lane.WalkCursor(point) : lane.FindNearestSegment(point);
        const std::optional<float> right = lane.DistanceToTheRight(point, direction);
        if (right && (!least || *right < *least)) least = right;
    }
    return least && *least >= edgeOffset && *least <= maxEdgeOffset;
}

float EmergencyLaneDetector::Lane::Project(int segment, Vector2 point) const {
    const Vector2 along = points[segment + 1] - points[segment];
    return Dot(point - points[segment], along) / Dot(along, along);
}

Vector2 EmergencyLaneDetector::Lane::NearestOn(int segment, Vector2 point) const {
    return Lerp(points[segment], points[segment + 1], Project(segment, point));
}

int EmergencyLaneDetector::Lane::FindNearestSegment(Vector2 point) const {
    int found = 0;
    float nearest = std::numeric_limits<float>::max();
    for (int segment = 0; segment <= LastSegment(); ++segment) {
        const float away = Distance(NearestOn(segment, point), point);
        if (away >= nearest) continue;
        nearest = away;
        found = segment;
    }
    return found;
}

// Outside a bend there is a wedge that neither of two segments covers: the walk stops there. Off either end it searches, as a
// lane that goes round begins again where it ends.
int EmergencyLaneDetector::Lane::WalkCursor(Vector2 point) const {
    int segment = cursor;
    for (int steps = 0; steps < MaxCursorSteps; ++steps) {
        const float share = Project(segment, point);
        if (share >= 0 && share <= 1) return segment;
        const int next = share > 1 ? segment + 1 : segment - 1;
        if (next < 0 || next > LastSegment()) break;
        if (share > 1 ? Project(next, point) < 0 : Project(next, point) > 1) return segment;
        segment = next;
    }
    return FindNearestSegment(point);
}

std::optional<float> EmergencyLaneDetector::Lane::DistanceToTheRight(Vector2 point, Vector2 heading) const {
    const float share = Project(cursor, point);
    if ((cursor == 0 && share < 0) || (cursor == LastSegment() && share > 1)) return std::nullopt;
    const Vector2 along = (points[cursor + 1] - points[cursor]).Normalized();
    const Vector2 offset = point - NearestOn(cursor, point);
    if (Dot(heading, along) < SameDirectionDot || offset.Length() > LaneSearchRadius) return std::nullopt;
    return Dot(offset, {along.y, -along.x});
}
