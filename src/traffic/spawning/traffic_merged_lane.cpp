#include "traffic/spawning/traffic_merged_lane.h"

#include "traffic/lanes/flat_geometry.h"
#include "traffic/spawning/traffic_controller.h"

float TrafficMergedLane::SpeedKmh() const { return owner ? owner->GetSlotSpeedKmh(slot) : 0; }

bool TrafficMergedLane::TryGetClosestPointAndForward(Vector3 worldPos, Vector3& closestPoint, Vector3& forward) const {
    closestPoint = forward = Vector3::Zero();
    float best = FLT_MAX;
    for (int i = 0; i + 1 < waypoints.Count(); ++i) {
        const Vector3 start = waypoints[i], segment = waypoints[i + 1] - start;
        if (!HasFlatDirection(segment)) continue;
        const Vector3 point = start + segment * NearestShare(start, segment, worldPos);
        if (FlatLengthSqr(point - worldPos) >= best) continue;
        best = FlatLengthSqr(point - worldPos);
        closestPoint = point;
        forward = FlatDirection(segment);
    }
    return best < FLT_MAX;
}
