/*
 * Draws the lanes anew in every late update while showGizmos is set: it collects their objects,
 * reads the places of each one's children in order and joins these with balls and lines.
 */
#include "traffic/lanes/merged_lane_gizmo_drawer.h"

#include "engine/render/debug_lines.h"
#include "foundation/lanes/lane_root_lanes.h"

DESCRIBE(MergedLaneGizmoDrawer) { FIELD(showGizmos); }

void MergedLaneGizmoDrawer::LateUpdate() {
    if (!showGizmos) return;
    LaneRootLanes::Collect(transform, lanes);
    for (const Ref<Transform>& lane : lanes) DrawLanePoints(ChildPositions(*lane), SphereRadius, SphereColor, LaneColor);
}

List<Vector3> ChildPositions(const Transform& parent) {
    List<Vector3> positions;
    for (const Transform* child : parent.Children()) positions.push_back(child->Position());
    return positions;
}

void DrawLanePoints(const List<Vector3>& points, float radius, Color ballColor, Color lineColor) {
    if (points.Count() < 2) return;
    for (int i = 0; i < points.Count(); ++i) {
        DebugLines::Ball(points[i], radius, ballColor);
        // Joins to the point before, so four points get three lines.
        if (i > 0) DebugLines::Line(points[i - 1], points[i], lineColor);
    }
}
