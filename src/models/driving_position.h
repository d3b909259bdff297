// How a driver sits: the same in every car, so that one figure and one set of instruments fit them all.
// Metres from the seat, which is where his hips are.
#pragma once

#include "engine/animation/pose.h"

namespace DrivingPosition {

inline constexpr Vector3 kEye{0, 0.73f, -0.08f};
inline constexpr float kRimRadius = 0.175f;               // to the middle of its tube
inline constexpr Vector3 kHeldInHand{0, -0.03f, 0.082f};  // the middle of what a hand closes around, from its wrist

inline Pose SteeringWheel() { return {{0, 0.45f, 0.52f}, Quaternion::Euler(20, 0, 0)}; }

// A wrist looks along its fingers, with the back of the hand up. This one holds the rim a little above three o'clock; it is in
// the wheel's space.
inline Pose RightGrip() {
    const Quaternion along = Quaternion::Euler(0, 0, 22);
    const Quaternion hand = along * Quaternion::Euler(0, 0, -90) * Quaternion::Euler(-22, -12, 0);
    return {along * Vector3{kRimRadius, 0, 0} - hand * kHeldInHand, hand};
}

inline Pose WristOnLever() { return {{0.29f, 0.43f, 0.43f}, Quaternion::Euler(-8, 8, -15)}; }

}  // namespace DrivingPosition
