#include "traffic/lanes/merged_lane_gizmo_drawer.h"

#include "engine/render/debug_lines.h"
#include "traffic/lanes/lane_root_lanes.h"

DESCRIBE(MergedLaneGizmoDrawer) { FIELD(showGizmos); }

void MergedLaneGizmoDrawer::LateUpdate() {
    if (!showGizmos) return;
    LaneRootLanes::Collect(transform, lanes);
    for (const Ref<Transform>& lane : lanes) {
        if (lane->ChildCount() < 2) continue;
        for (int i = 0; i < lane->ChildCount(); ++i) {
            DebugLines::Ball(lane->Child(i)->Position(), SphereRadius, SphereColor);
            if (i > 0) DebugLines::Line(lane->Child(i - 1)->Position(), lane->Child(i)->Position(), LaneColor);
        }
    }
}
