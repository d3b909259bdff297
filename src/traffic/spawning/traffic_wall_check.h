#pragma once

#include "engine/core/list.h"
#include "foundation/lanes/lane_kinds.h"

// Whether a new car would meet the player at the same moment as cars of two other lanes: a wall that he cannot pass.
class TrafficWallCheck {
public:
    static constexpr float ClearanceCapSeconds = 2;

    using Arrivals = std::array<List<float>, kLaneSlotCount>;  // s

    // Until the player draws level with something so many metres ahead; not a number when he never does. Speeds in m/s.
    static float ArrivalSeconds(float along, float laneSpeed, float playerSpeed);
    // Seconds to the nearest arrival in the second nearest of the other slots: one neighbour is no wall yet.
    static float Clearance(float arrival, TrafficLaneSlot slot, const Arrivals& arrivalsBySlot);
    static float Cost(float gap, float target, float spacingRange, float clearance, float avoidance);  // lower is better
};
