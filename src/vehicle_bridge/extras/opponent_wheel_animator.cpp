/*
 * Turns wheel models by the distance the car has covered between frames. OnEnable stores each
 * model's resting rotation and the starting position; LateUpdate turns the displacement into a
 * spin and a smoothed steering angle, and ApplyWheels sets both on top of the resting rotation.
 * Each frame starts from that base again, so rounding errors do not pile up in the models.
 */
#include "vehicle_bridge/extras/opponent_wheel_animator.h"

#include "engine/physics/rigid_body.h"

DESCRIBE(OpponentWheelAnimator) {
    FIELD(targetRigidbody).MayBeEmpty();
    FIELD(frontLeftWheel).MayBeEmpty();
    FIELD(frontRightWheel).MayBeEmpty();
    FIELD(rearLeftWheel).MayBeEmpty();
    FIELD(rearRightWheel).MayBeEmpty();
    FIELD(wheelRadius);
    FIELD(localSpinAxis);
    FIELD(localSteerAxis);
    FIELD(invertSpin);
    FIELD(invertSteer);
    FIELD(steerFrontWheels);
    FIELD(maxSteerAngle);
    FIELD(steerSensitivity);
    FIELD(steerSmoothSpeed);
}

void OpponentWheelAnimator::OnEnable() {
    if (!targetRigidbody) targetRigidbody = GetInParents<RigidBody>();
    ResetWheelVisuals();  // or how they were last turned would become their base
    wheels.clear();
    for (const Ref<Transform>& model : {frontLeftWheel, frontRightWheel, rearLeftWheel, rearRightWheel})
        if (model) wheels.push_back({model, model == frontLeftWheel || model == frontRightWheel, model->LocalRotation()});
    // Otherwise the first LateUpdate would roll the wheels by all the way covered while this was
    // disabled.
    lastPosition = Reference().Position();
}

const Transform& OpponentWheelAnimator::Reference() const { return targetRigidbody ? *targetRigidbody->transform : *transform; }

void OpponentWheelAnimator::ResetWheelVisuals() {
    spin = currentSteerAngle = 0;
    ApplyWheels();
}

void OpponentWheelAnimator::LateUpdate() {
    const Transform& car = Reference();
    const Vector3 moved = car.DirectionToLocal(car.Position() - std::exchange(lastPosition, car.Position()));
    // One circumference is a full turn: at a radius of 0.34 m that is about 2.14 m, so 0.5 m
    // forwards adds about 84 degrees.
    spin = Repeat(spin + moved.z / std::max(2 * kPi * wheelRadius, 0.001f) * (invertSpin ? -360 : 360), 360);
    // 0.1 m sideways in 1 m forwards gives 0.4 at a sensitivity of 4, so 9.6 of 24 degrees. A car
    // at rest gives 0, and its wheels straighten.
    const float share = steerFrontWheels ? Clamp(steerSensitivity * moved.x / std::max(std::abs(moved.z), 0.001f), -1, 1) : 0;
    const float wanted = share * (invertSteer ? -maxSteerAngle : maxSteerAngle);
    // The exponential keeps the smoothing independent of the frame rate: at 10 per second, a frame
    // of 0.02 s closes about 18% of the gap.
    currentSteerAngle = Lerp(currentSteerAngle, wanted, 1 - std::exp(-steerSmoothSpeed * Time::Delta()));
    ApplyWheels();
}

void OpponentWheelAnimator::ApplyWheels() const {
    const Quaternion steered = Quaternion::AngleAxis(steerFrontWheels ? currentSteerAngle : 0, localSteerAxis);
    const Quaternion spun = Quaternion::AngleAxis(spin, localSpinAxis);
    // The spin acts first and the steering turns the result; the other way round, a steered wheel
    // would wobble as it rolls.
    for (const Wheel& wheel : wheels)
        if (wheel.model) wheel.model->SetLocalRotation(wheel.baseRotation * (wheel.steers ? steered * spun : spun));
}
