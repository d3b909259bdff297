#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"
#include "engine/math/vector.h"
#include "foundation/lanes/lane_kinds.h"

class TrafficController;

// One lane as traffic sees it.
class TrafficMergedLane : public Object {
public:
    std::string name;
    TrafficDirection direction = TrafficDirection::Forward;
    TrafficLaneSlot slot = TrafficLaneSlot::Left;
    Ref<TrafficController> owner;
    bool isReducedTrafficLane = false;
    List<Vector3> waypoints;  // in the world, in driving order

    bool IsRightLane() const { return slot == TrafficLaneSlot::RightMost; }
    float SpeedKmh() const;  // 0 without an owner
    // The lane's nearest point as seen from above, and its flat direction there.
    bool TryGetClosestPointAndForward(Vector3 worldPos, Vector3& closestPoint, Vector3& forward) const;
};
