/*
 * Turns the car back by angular accelerations, each a spring on the angle plus damping on its
 * rate: one against rolling over, one against sliding sideways. KeepUpright has to run first in a
 * step, because it counts the wheels on the ground that KeepFromSpinning and the police assists
 * rely on.
 */
#include "race_ai/police/police_guards.h"

#include "race_ai/core/rival_driver.h"
#include "race_ai/perception/wheel_census.h"

namespace RaceAI {

namespace {
constexpr float kHopelessDeg = 60;
}

float RightingAcceleration(float rollDeg, float rollRate) {
    constexpr float kFromDeg = 4, kStrength = 16, kDamping = 4;
    return std::abs(rollDeg) > kHopelessDeg ? 0 : -(Excess(rollDeg, kFromDeg) * kToRadians * kStrength + rollRate * kDamping);
}

float StraighteningAcceleration(float slipDeg, float slipRate) {
    constexpr float kFromDeg = 4, kFullDeg = 10, kStrength = 12, kDamping = 3;
    if (std::abs(slipDeg) > kHopelessDeg) return 0;
    // The share fades the whole correction in, damping included, so that it does not start with a
    // jolt. At 7 degrees of steady slip it is one half and gives 0.73 rad/s²; at 10 degrees it is
    // full and gives 2.1.
    return (slipDeg * kToRadians * kStrength + slipRate * kDamping) * InverseLerp(kFromDeg, kFullDeg, std::abs(slipDeg));
}

void PoliceGuards::KeepUpright(float seconds) {
    constexpr float kLiftHoldTime = 0.3f;
    OwnCar& car = driver.car;
    const WheelCensus wheels = WheelCensus::Of(*car.controller);
    groundedWheels = wheels.all.grounded;
    allWheelsGrounded = groundedWheels > 0 && groundedWheels == wheels.all.wheels;
    // The lift timers are set before the return for a car in the air, so that the lift is still
    // reported during the flight and for 0.3 s after it.
    sideLiftTimer = wheels.left.IsInTheAir() || wheels.right.IsInTheAir() ? kLiftHoldTime : sideLiftTimer - seconds;
    frontLiftTimer = wheels.front.IsInTheAir() ? kLiftHoldTime : frontLiftTimer - seconds;
    if (groundedWheels == 0) return;
    // The clamp guards against rounding: a component just above 1 would make the arcsine NaN.
    const float rollDeg = std::asin(Clamp(car.right.y, -1, 1)) * kToDegrees;
    car.AccelerateTurn(car.forward * RightingAcceleration(rollDeg, Dot(car.body->AngularVelocity(), car.forward)));
}

void PoliceGuards::KeepFromSpinning(float seconds) {
    constexpr float kLeastKmh = 100;
    OwnCar& car = driver.car;
    const Vector3 velocity = car.Velocity().Flat();
    if (!allWheelsGrounded || velocity.Length() * kKmhPerMps < kLeastKmh || Dot(velocity, car.forward) <= 0) return Forget();
    const float slipDeg = FlatAngle(car.forward, velocity);
    // Without a stored angle the rate is 0. That is why the early return above forgets it: an old
    // angle would look like a sudden jump.
    const float slipRate = (slipDeg - lastSlipDeg.value_or(slipDeg)) * kToRadians / seconds;
    lastSlipDeg = slipDeg;
    car.AccelerateTurn(Vector3::Up() * StraighteningAcceleration(slipDeg, slipRate));
}

}  // namespace RaceAI
