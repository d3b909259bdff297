#pragma once

#include "engine/objects/component.h"
#include "foundation/lanes/lane_kinds.h"

// Tells on a lane's object what kind of lane it is. A lane without one counts as these defaults.
class MergedLaneInfo : public Component {
public:
    TrafficDirection direction = TrafficDirection::Forward;
    TrafficLaneSlot slot = TrafficLaneSlot::Left;
    bool isReducedTrafficLane = false;  // gets a car only with the settings' chance for such lanes
};
