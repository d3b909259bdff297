/*
 * Turns the shown wheel towards its target with limited speed and acceleration, and derives a
 * wheel's axes and rim for placing the hands.
 */
#include "presentation/driver/rig/shown_wheel.h"

#include "presentation/driver/hands/steering_hand.h"
#include "presentation/driver/steering_wheel.h"

void ShownWheel::Turn(float deltaTime, const SteeringHandSettings& settings, Range allowed) {
    // The present angle is let into the range, which keeps the distances under the root below from
    // being negative.
    const float low = std::min(allowed.low, angle), high = std::max(allowed.high, angle);
    // The speed from which the wheel can still brake within that way: with an acceleration of 200
    // and 4 degrees left, the root of 1600, so 40.
    const auto stoppableWithin = [&](float degrees) { return std::sqrt(2 * settings.wheelAcceleration * degrees); };
    float wanted = Clamp((target - angle) * settings.wheelResponse, -settings.wheelMaxSpeed, settings.wheelMaxSpeed);
    wanted = Clamp(wanted, -stoppableWithin(angle - low), stoppableWithin(high - angle));
    velocity = MoveTowards(velocity, wanted, settings.wheelAcceleration * deltaTime);

    const float unhindered = angle + velocity * deltaTime;
    angle = Clamp(unhindered, low, high);
    if (!Approximately(angle, unhindered)) velocity = 0;
    atHoldLimit = (angle < target && high - angle < 1) || (angle > target && angle - low < 1);
}

WheelShape WheelShape::Of(const Transform& wheel, Vector3 rotationAxis, Vector3 leftGrip, Vector3 rightGrip, float tubeRadius) {
    constexpr float kGripBeyondTube = 0.035f;  // m
    WheelShape shape{.axis = rotationAxis.Normalized()};
    const Vector3 across = ProjectOnPlane(Vector3::Right(), shape.axis);
    // An axis along x leaves nothing of the right-hand direction, so up takes its place.
    shape.planeU = (across.LengthSquared() < 1e-6f ? ProjectOnPlane(Vector3::Up(), shape.axis) : across).Normalized();
    shape.planeV = Cross(shape.axis, shape.planeU);

    const std::optional<SteeringWheelRim> rim = SteeringWheelRim::TryGet(wheel);
    const float gripsAlong = Dot(leftGrip + rightGrip, shape.axis) / 2;
    const float rimAlong = rim ? Dot(rim->center, shape.axis) : gripsAlong;
    shape.rimCenter = shape.axis * rimAlong;
    // Without a rim the left grip's distance from the axis serves, less 3.5 cm.
    shape.rimTubeRadius = rim ? rim->radius - tubeRadius : ProjectOnPlane(leftGrip, shape.axis).Length() - kGripBeyondTube;
    shape.towardDriver = shape.axis * Sign(gripsAlong - rimAlong);
    return shape;
}
