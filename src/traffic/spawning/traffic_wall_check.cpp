#include "traffic/spawning/traffic_wall_check.h"

float TrafficWallCheck::ArrivalSeconds(float along, float laneSpeed, float playerSpeed) {
    const float gaining = playerSpeed - laneSpeed;
    return std::abs(gaining) >= 0.5f && along / gaining > 0 ? along / gaining : NAN;
}

float TrafficWallCheck::Clearance(float arrival, TrafficLaneSlot slot, const Arrivals& arrivalsBySlot) {
    if (std::isnan(arrival)) return ClearanceCapSeconds;
    std::array<float, kLaneSlotCount> nearest;
    nearest.fill(ClearanceCapSeconds);
    for (int other = 0; other < kLaneSlotCount; ++other) {
        if (other == SlotIndex(slot)) continue;
        for (const float seconds : arrivalsBySlot[other]) nearest[other] = std::min(nearest[other], std::abs(seconds - arrival));
    }
    std::ranges::sort(nearest);
    return nearest[1];
}

float TrafficWallCheck::Cost(float gap, float target, float spacingRange, float clearance, float avoidance) {
    return std::abs(gap - target) * (1 - avoidance) / std::max(spacingRange, 1.f) - clearance * avoidance * 0.5f;
}
