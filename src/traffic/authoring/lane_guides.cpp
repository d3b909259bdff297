/*
 * Works out where lanes lie and draws them for whoever lays them out. One guide computes lane
 * centres from a count and a width, another searches a list of paths, and the road data reports
 * bounds and draws its checkpoints. The drawing is repeated in LateUpdate from the current
 * positions, so moved points show at once.
 */
#include "traffic/authoring/lane_guides.h"

#include <cfloat>

#include "engine/physics/collider.h"
#include "engine/render/debug_lines.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "traffic/authoring/road_path.h"
#include "traffic/authoring/waypoint_objects.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/lanes/merged_lane_gizmo_drawer.h"

DESCRIBE_ENUM(RoadAxis, X, Z);
DESCRIBE(RightMostTrafficLane) {}
DESCRIBE(RoadPathLaneManager) { FIELD(lanes); }

DESCRIBE(PlayerLaneGuide) {
    FIELD(laneCount);
    FIELD(laneWidth);
    FIELD(startLane);
}

DESCRIBE(RoadLaneData::LaneInfo) {
    FIELD(laneIndex);
    FIELD(lateralOffset);
    FIELD(checkpoints);
}

DESCRIBE(RoadLaneData) {
    FIELD(roadMeshFilter).MayBeEmpty();
    FIELD(roadRenderer).MayBeEmpty();
    FIELD(roadCollider).MayBeEmpty();
    FIELD(forwardAxis);
    FIELD(laneWidth);
    FIELD(autoDetectLaneCount);
    FIELD(laneCountOverride);
    FIELD(checkpointSpacing);
    FIELD(verticalOffset);
    FIELD(generatedRoot).MayBeEmpty();
    FIELD(detectedLaneCount);
    FIELD(detectedRoadWidth);
    FIELD(detectedRoadLength);
    FIELD(lanes);
}

DESCRIBE(SelectedLaneGizmoDrawer) {
    FIELD(showGizmos);
    FIELD(selected);
}

float PlayerLaneGuide::GetLaneCenterX(int laneIndex) const {
    // Counts lanes from the middle of the road: three lanes lie at -1, 0 and 1 widths, four at
    // -1.5 to 1.5. With three lanes of 3.5 m, index 7 is clamped to 2 and lands 3.5 m to the
    // right. laneCount must be at least 1.
    const float fromMiddle = static_cast<float>(Clamp(laneIndex, 0, laneCount - 1)) - static_cast<float>(laneCount - 1) / 2;
    return transform->Position().x + laneWidth * fromMiddle;
}

// An entry of the list may itself be empty, so HasLane can be false for an index within range.
Ref<RoadPath> RoadPathLaneManager::GetLane(int index) const { return index >= 0 && index < LaneCount() ? lanes[index] : nullptr; }
bool RoadPathLaneManager::HasLane(int index) const { return static_cast<bool>(GetLane(index)); }

int RoadPathLaneManager::GetNearestLaneIndex(Vector3 worldPosition) const {
    int nearest = -1;
    float best = FLT_MAX;
    for (int lane = 0; lane < LaneCount(); ++lane)
        for (const Vector3 point : lanes[lane] ? PositionsOf(lanes[lane]->waypoints) : List<Vector3>()) {
            // Measures to waypoints, not to the stretches between them, so widely spaced points
            // can make a neighbouring lane win. On a tie the earlier lane stays; if no lane has a
            // waypoint, the answer is -1.
            if (Distance(point, worldPosition) >= best) continue;
            best = Distance(point, worldPosition);
            nearest = lane;
        }
    return nearest;
}

Bounds RoadLaneData::GetWorldBounds() const {
    if (roadRenderer) return roadRenderer->GetBounds();
    if (roadCollider) return roadCollider->GetBounds();
    // A mesh knows its bounds in its own space, so they are carried into the world by the filter's
    // transform.
    if (roadMeshFilter && roadMeshFilter->SharedMesh())
        return Moved(roadMeshFilter->SharedMesh()->GetBounds(), roadMeshFilter->transform->World());
    return {transform->Position(), Vector3::One() / 2};
}

void RoadLaneData::LateUpdate() {
    for (int lane = 0; lane < lanes.Count(); ++lane) {
        // Dividing by the count spreads the hues without repeating one: four lanes get 0, 0.25,
        // 0.5 and 0.75, whereas a hue of 1 would look like 0.
        const Color color = FromHsv(static_cast<float>(lane) / static_cast<float>(lanes.Count()), 1, 1);
        const List<Vector3> points = PositionsOf(lanes[lane].checkpoints);
        DrawLanePoints(points, 0.25f, color, color);
        for (int i = 1; i < points.Count(); ++i) {
            // Points back along the lane, so the two short lines form an arrowhead at the later
            // point and show the lane's direction.
            const Vector3 back = FlatDirection(points[i - 1] - points[i]);
            for (const float side : {-0.5f, 0.5f}) DebugLines::Line(points[i], points[i] + back + RightOf(back) * side, color);
        }
    }
}

void SelectedLaneGizmoDrawer::LateUpdate() {
    if (showGizmos && selected) DrawLanePoints(ChildPositions(*transform), SphereRadius, PointColor, LineColor);
}
