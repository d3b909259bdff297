// The ESP: it brakes single wheels, so that the car turns as fast as it is steered.
#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/stability.h"

namespace {

// This is 14.4 km/h. FollowReference divides by the speed, so the limit also keeps it away from
// zero.
constexpr float kSlowest = 4;     // m/s below which it leaves the car alone
constexpr float kSteered = 0.5f;  // degrees from which the front wheels say where the driver wants to go

// A missing collider or a radius under 1 cm counts as 0.3 m. PreserveSpeed divides by the result,
// so it must not be zero.
float Radius(const Ref<Torvex_WheelCollider>& wheel) {
    const float radius = wheel->WheelCollider() ? wheel->WheelCollider()->radius : 0;
    return radius < 0.01f ? 0.3f : radius;
}
// Lengths under 10 cm count as not set. Track width and wheelbase both end up in divisors.
float OrWhenTiny(float length, float otherwise) { return length < 0.1f ? otherwise : length; }

bool HasBothWheels(const Ref<Torvex_Axle>& axle) { return axle && axle->leftWheelCollider && axle->rightWheelCollider; }

}  // namespace

void Torvex_Stability::AxleBrakes::Approach(float toLeft, float toRight, float share) {
    left = Lerp(left, toLeft, share);
    right = Lerp(right, toRight, share);
}

// The left wheels stand for their axles. Both axles must have their wheels, which RunESP checks
// before it calls this.
void Torvex_Stability::CacheGeometry() {
    const Torvex_WheelCollider& front = *frontAxle->leftWheelCollider;
    const Torvex_WheelCollider& rear = *rearAxle->leftWheelCollider;
    espWheelbase = OrWhenTiny(front.wheelbase, 2.5f);
    frontBrakes.trackWidth = OrWhenTiny(front.trackWidth, 1.5f);
    frontBrakes.wheelRadius = Radius(frontAxle->leftWheelCollider);
    rearBrakes.trackWidth = OrWhenTiny(rear.trackWidth, 1.5f);
    rearBrakes.wheelRadius = Radius(rearAxle->leftWheelCollider);
    espGeometryCached = true;
}

// The order matters: sideslip and reference must be fresh before Engages judges them, and its
// verdict must stand before the kind of slide is settled, on which torque cut and braking depend.
void Torvex_Stability::RunESP(Torvex_CarController& car) {
    ESPEngaged = ESPIndicatorEngaged = false;
    if (!HasBothWheels(frontAxle) || !HasBothWheels(rearAxle)) {
        debugYawActualDegS = debugSideslipAngleDeg = debugSideslipRateDegS = 0;
        ForgetYaw();
        return;
    }
    if (!espGeometryCached) CacheGeometry();

    const float speed = car.absoluteSpeed() / 3.6f;
    Yaw yaw;
    yaw.rate = car.Rigid()->AngularVelocity().y;
    debugYawActualDegS = yaw.rate * kToDegrees;
    MeasureSideslip(*car.Rigid());

    // The brakes fade instead of dropping, and the reference sinks towards zero, so that the next
    // start doesn't begin with an old turn.
    if (speed < kSlowest) {
        FadeBrakes();
        espEngaged = false;
        espEngagementTimer = espUIHoldTimer = espModeCommitTimer = previousYawError = 0;
        yawReference = Lerp(yawReference, 0, 5 * Time::PhysicsDelta());
        ForgetYaw();
        return;
    }
    FollowReference(car, speed);
    yaw.error = yaw.rate - yawReference;
    debugYawRefDegS = yawReference * kToDegrees;
    debugYawErrorDegS = yaw.error * kToDegrees;
    // Engages has already let the brakes fade and put the state back when it says no.
    if (!Engages(yaw)) return;

    // Steering and turning have opposite signs when the driver countersteers. Tiny angles and
    // rates are left out, as their sign says little.
    yaw.caught = std::abs(frontAxle->steerAngle) > kSteered && std::abs(yaw.rate) > 0.05f && frontAxle->steerAngle * yaw.rate < 0;
    // Despite its name this field is more than a display: CutTraction and BrakeOneWheel choose by
    // it.
    debugIsOversteer = IsOversteer(yaw);
    CutTraction(car, yaw);
    BrakeOneWheel(car, yaw);
    ShowIndicator();
    PreserveSpeed(car);
}

void Torvex_Stability::MeasureSideslip(const RigidBody& body) {
    const float dt = Time::PhysicsDelta();
    const Vector3 velocity = transform->DirectionToLocal(body.Velocity());
    // The absolute forward speed gives the same angle in reverse. Moving 2 m/s sideways and 10 m/s
    // forward gives about 11.3 degrees; at 0.5 m/s forward or less the angle counts as 0.
    const float angle = std::abs(velocity.z) > 0.5f ? std::atan2(velocity.x, std::abs(velocity.z)) : 0;
    // The old angle is handed out while the smoothed one takes its place, so the rate below is
    // that of the smoothed angle and jumps less.
    const float before = std::exchange(sideslipAngle, Lerp(sideslipAngle, angle, 12 * dt));
    sideslipRate = (sideslipAngle - before) / std::max(dt, 0.0001f);
    debugSideslipAngleDeg = sideslipAngle * kToDegrees;
    debugSideslipRateDegS = sideslipRate * kToDegrees;
}

// How fast a car on two wheels would turn that is steered like this one, within what the road's grip allows.
void Torvex_Stability::FollowReference(Torvex_CarController& car, float speed) {
    const float dt = Time::PhysicsDelta();
    // Grip limits the turn to friction times gravity over speed: 0.85 * 9.81 / 20 is about 0.42
    // rad/s at 20 m/s.
    const float fastest = estimatedMu * 9.81f / speed;
    const float steer = frontAxle->steerAngle * kToRadians;
    // At 20 m/s, 5 degrees of steering and a wheelbase of 2.5 m this is 20 * 0.087 / (2.5 + 4),
    // about 0.27 rad/s. With 10 degrees it would be 0.54, which the grip limit brings down to
    // 0.42.
    const float wanted = speed * steer / (espWheelbase + understeerGradient * speed * speed);
    // The share stays below 1 however long the step is, so the reference can't overshoot.
    yawReference = Lerp(yawReference, Clamp(wanted, -fastest, fastest), dt / std::max(yawRateTimeConstant + dt, 0.0001f));
}

// Whether it has work to do. Once it has begun it goes on until the car follows much better than it takes to begin.
bool Torvex_Stability::Engages(Yaw& yaw) {
    const float enter = 2 * espDeadband;
    // With the default settings it begins at 12 degrees per second and ends below 5, so an error
    // of 8 keeps it going but doesn't start it. The minimum keeps the end from lying above the
    // beginning.
    const float exit = std::min(2 * espDeactivationDeadband, enter);
    yaw.threshold = espEngaged ? exit : enter;

    // These display fields decide here, so MeasureSideslip must have filled them in the same step.
    const bool slides = std::abs(debugSideslipAngleDeg) > sideslipMaxAngle;
    const bool beginsToSlide = std::abs(debugSideslipRateDegS) > sideslipMaxRate;
    yaw.forced = slides || beginsToSlide;
    if (!yaw.forced && yaw.ErrorDegrees() < yaw.threshold) {
        if (!espEngaged || espEngagementTimer <= 0) {
            FadeBrakes();
            espEngaged = false;
            previousYawError = espModeCommitTimer = espUIHoldTimer = 0;
            debugActiveWheelIndex = -1;
            debugIsOversteer = false;
            return false;
        }
        // The time runs only while the error is below the threshold. With 0.055 s and steps of
        // 0.02 s it lasts three such steps, and the fourth ends the intervention.
        espEngagementTimer -= Time::PhysicsDelta();
    }
    // Filled only at the beginning; refilling it in each step would keep the intervention from
    // ending.
    if (!espEngaged) espEngagementTimer = espMinInterventionTime;
    espEngaged = ESPEngaged = true;
    return true;
}

// Otherwise the car turns too little. What was found is held for a moment, so that the brakes don't flutter.
bool Torvex_Stability::IsOversteer(const Yaw& yaw) {
    // Reference and error of the same sign mean that the car turns further than asked: 0.3 and 0.1
    // is oversteer, 0.3 and -0.1 is not. With almost no turn asked for there is nothing to fall
    // short of, so that counts as oversteer too.
    const bool oversteer = yaw.forced || std::abs(yawReference) < 0.02f || yaw.caught || yawReference * yaw.error > 0;
    espModeCommitTimer = std::max(espModeCommitTimer - Time::PhysicsDelta(), 0.f);
    // A change waits until the timer has run out. A forced slide doesn't wait, and as it implies
    // oversteer it can only switch in that direction.
    if (oversteer == wasOversteer || (!yaw.forced && espModeCommitTimer > 0)) return wasOversteer;
    espModeCommitTimer = espModeCommitTime;
    return wasOversteer = oversteer;
}

void Torvex_Stability::CutTraction(Torvex_CarController& car, const Yaw& yaw) {
    if (espMode == ESPMode::Sport) return;
    // How far the error lies above the threshold, in thresholds: 15 degrees per second against 12
    // gives 0.25. At the default intensity that makes a cut of 0.5, which oversteer lowers to
    // 0.25, or to 0.1 if only the front is driven.
    const float excess = Clamp01((yaw.ErrorDegrees() - yaw.threshold) / std::max(yaw.threshold, 1.f));
    float cut = ESPIntensity * currentStabilityFactor * excess * 4;
    if (debugIsOversteer) cut *= frontAxle->isPower && !rearAxle->isPower ? 0.5f * 0.4f : 0.5f;
    if (cut <= 0.001f) return;
    for (const Ref<Torvex_Axle>& axle : car.PoweredAxles())
        for (const Ref<Torvex_WheelCollider>* wheel : {&axle->leftWheelCollider, &axle->rightWheelCollider})
            if (*wheel) (*wheel)->CutTractionESP(cut);
}

// An outer front wheel holds back a car that turns too fast; an inner rear wheel pulls one round that turns too slowly.
void Torvex_Stability::BrakeOneWheel(Torvex_CarController& car, const Yaw& yaw) {
    const float dt = Time::PhysicsDelta();
    const float mass = car.Rigid()->Mass();
    // The exchange also stores this step's error for the next one, so it must run once per step.
    const float errorRate = std::abs(yaw.error - std::exchange(previousYawError, yaw.error)) / std::max(dt, 0.0001f);
    // Only the part of the error above the threshold counts. For 1500 kg, an unchanging error of
    // 0.4 rad/s and a threshold of 5 degrees per second, the defaults give 0.5 * 1500 * 0.313 * 4,
    // about 938 N·m.
    const float moment = ESPIntensity * currentStabilityFactor * mass *
                         (std::max(std::abs(yaw.error) - yaw.threshold * kToRadians, 0.f) * espPGain + errorRate * espDGain);

    Torvex_Axle& axle = debugIsOversteer ? *frontAxle : *rearAxle;
    AxleBrakes& brakes = debugIsOversteer ? frontBrakes : rearBrakes;
    AxleBrakes& others = debugIsOversteer ? rearBrakes : frontBrakes;
    debugActiveWheelIndex = -1;
    if (!axle.isBrake) {
        FadeBrakes();
        return;
    }

    // A braked wheel turns the car to its own side.
    const bool left = (yaw.forced || yaw.caught ? yaw.rate : yaw.error) > 0;
    // Turning right too fast gives a positive error and picks the left front wheel; turning right
    // too slowly gives a negative one and picks the right rear. In a forced slide or with
    // countersteering the turn itself decides, not the error.
    const Ref<Torvex_WheelCollider>& wheel = left ? axle.leftWheelCollider : axle.rightWheelCollider;
    float torque = 0;
    if (wheel->isGrounded) {
        // The brake force acts half a track width from the middle, hence the 2. A moment of 938
        // N·m with a radius of 0.3 m and a track of 1.5 m needs about 375 N·m at the wheel. A
        // wheel in the air keeps a target of 0.
        torque = std::min(2 * moment * brakes.wheelRadius / brakes.trackWidth, axle.maxBrakeTorque);
        debugActiveWheelIndex = (debugIsOversteer ? 0 : 2) + (left ? 0 : 1);
    }
    // The opposite wheel heads for zero at the same pace, so a change of side is a crossover and
    // not a jump. The other axle lets go twice as fast.
    brakes.Approach(left ? torque : 0, left ? 0 : torque, dt * espBrakeSmoothing);
    others.Approach(0, 0, 2 * dt * espBrakeSmoothing);

    auto apply = [&](Torvex_WheelCollider& to, float brake) {
        to.AddBrakeTorque(brake);
        // A driven wheel loses its motor torque, so that the engine doesn't pull against the
        // brake.
        if (axle.isPower && brake > 1) to.motorTorque = 0;
    };
    apply(*axle.leftWheelCollider, brakes.left);
    apply(*axle.rightWheelCollider, brakes.right);
}

void Torvex_Stability::ShowIndicator() {
    const bool noticeable = std::max(frontBrakes.Highest(), rearBrakes.Highest()) >= espMinNoticeableBrakeTorque;
    // The hold time starts over in each noticeable step and runs down afterwards, so short gaps in
    // braking don't make the light flicker.
    espUIHoldTimer = noticeable ? espUIMinHoldTime : std::max(espUIHoldTimer - Time::PhysicsDelta(), 0.f);
    ESPIndicatorEngaged = noticeable || espUIHoldTimer > 0;
}

// The car shall follow, not slow down.
void Torvex_Stability::PreserveSpeed(Torvex_CarController& car) {
    if (preserveSpeedFactor <= 0.001f) return;
    // Torque over radius is the force at the road: 300 N·m at 0.3 m is 1000 N. At a factor of 1
    // the body is pushed with as much, backwards when direction is negative.
    const float force = (frontBrakes.left + frontBrakes.right) / frontBrakes.wheelRadius +
                        (rearBrakes.left + rearBrakes.right) / rearBrakes.wheelRadius;
    if (force > 0)
        car.Rigid()->AddForce(transform->Forward() * (force * static_cast<float>(car.direction) * preserveSpeedFactor));
}

void Torvex_Stability::FadeBrakes() {
    // Twice the share used for building up: with a step of 0.02 s and a smoothing of 2 it is 0.08,
    // so 400 N·m become 368.
    const float share = 2 * Time::PhysicsDelta() * espBrakeSmoothing;
    frontBrakes.Approach(0, 0, share);
    rearBrakes.Approach(0, 0, share);
}

// Clears only what is shown about the judged turn. The measured yaw rate stays, and yawReference
// is left to the caller, since it carries over between steps.
void Torvex_Stability::ForgetYaw() {
    debugYawRefDegS = debugYawErrorDegS = 0;
    debugActiveWheelIndex = -1;
    debugIsOversteer = false;
}
