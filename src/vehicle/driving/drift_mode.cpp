// Drift mode: it keeps a car in a slide that the driver has begun.
#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/aerodynamics.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/stability.h"

void Torvex_Stability::Drift(Torvex_CarController& car) {
    if (groundedFactor < 0.1f) return;
    int rearWheels = 0;
    float forwardSlip = 0, sidewaysSlip = 0;
    if (rearAxle)
        for (const Ref<Torvex_WheelCollider>* wheel : {&rearAxle->leftWheelCollider, &rearAxle->rightWheelCollider}) {
            WheelHit hit;
            if (!*wheel || !(*wheel)->WheelCollider() || !(*wheel)->WheelCollider()->GetGroundHit(hit) || hit.force <= 10)
                continue;
            ++rearWheels;
            forwardSlip += (*wheel)->ForwardSlip() / 2;
            sidewaysSlip += (*wheel)->SidewaysSlip() / 2;
        }
    if (rearWheels == 0) {
        ResetDriftFriction(car);
        return;
    }

    const float dt = Time::PhysicsDelta();
    const float smoothing = dt * driftForceSmoothing;
    smoothedDriftIntensity = Lerp(smoothedDriftIntensity, Clamp01(1.5f * std::sqrt(std::abs(sidewaysSlip))), smoothing);
    driftIntensity = smoothedDriftIntensity;

    RigidBody& body = *car.Rigid();
    const float direction = static_cast<float>(car.direction);
    const float speedRamp = Clamp01((car.absoluteSpeed() - driftMinSpeed) / std::max(driftFullForceSpeed - driftMinSpeed, 1.f));
    const float throttle = std::abs(car.throttleInput_P);
    const float steer = Clamp(car.steerInput_P, -1, 1);
    const float side = Sign(sidewaysSlip);
    const bool caught = steer != 0 && Sign(steer) != side && std::abs(sidewaysSlip) > 0.1f;

    const float yaw =
        ((caught ? driftCounterSteerRecoveryBoost : 1) * steer + side * driftThrottleYawFactor * driftIntensity * throttle) *
        direction;
    smoothedDriftTorque = Lerp(smoothedDriftTorque, yaw * driftYawTorqueMultiplier * speedRamp * groundedFactor, smoothing);
    body.AddRelativeTorque({0, smoothedDriftTorque, 0}, ForceMode::Acceleration);

    const float fastest = driftMaxAngularVelocity * kToRadians;
    Vector3 turning = body.AngularVelocity();
    if (fastest > 0 && std::abs(turning.y) > fastest) {
        turning.y = Lerp(turning.y, std::copysign(fastest, turning.y), 5 * dt);
        body.SetAngularVelocity(turning);
    }

    const float share = speedRamp * groundedFactor * direction * (rearWheels == 2 ? 1 : 0.5f);
    const float spinning = Clamp01(4 * std::abs(forwardSlip));
    const float forward = std::abs(sidewaysSlip) * driftForwardForceMultiplier * spinning +
                          driftMomentumMaintenanceForce * driftIntensity * throttle;
    const float sideways = driftSidewaysForceMultiplier * sidewaysSlip * spinning * (caught ? 0.4f : 1);
    smoothedDriftForwardForce = Lerp(smoothedDriftForwardForce, transform->Forward() * (forward * share), smoothing);
    smoothedDriftSidewaysForce = Lerp(smoothedDriftSidewaysForce, transform->Right() * (sideways * share), smoothing);
    const Transform* pivot = car.AeroDynamics() && car.AeroDynamics()->COM() ? car.AeroDynamics()->COM().Get() : transform;
    body.AddForceAtPosition(smoothedDriftForwardForce + smoothedDriftSidewaysForce, pivot->Position());

    DriftFriction(car);
}

void Torvex_Stability::DriftFriction(Torvex_CarController& car) {
    if (!car.AxleManager()) return;
    const float share = (driftIntensity > 0.1f ? driftFrictionResponseSpeed : driftFrictionRecoverySpeed) * Time::PhysicsDelta();
    for (const Ref<Torvex_Axle>& axle : car.AxleManager()->Axles()) {
        if (!axle) continue;
        const Ref<Torvex_WheelCollider>& known = axle->leftWheelCollider ? axle->leftWheelCollider : axle->rightWheelCollider;
        const bool rear = known && known->transform->LocalPosition().z < 0;
        const float forward = rear ? Lerp(1, driftRearForwardStiffnessMin, driftIntensity) : 1;
        const float sideways = rear ? Lerp(1, driftRearSidewaysStiffnessMin, driftIntensity)
                                    : Lerp(1, driftFrontSidewaysStiffnessMin, 0.5f * driftIntensity);
        for (const Ref<Torvex_WheelCollider>* wheel : {&axle->leftWheelCollider, &axle->rightWheelCollider}) {
            if (!*wheel) continue;
            float& forwardNow = (*wheel)->driftForwardStiffnessMultiplier;
            float& sidewaysNow = (*wheel)->driftSidewaysStiffnessMultiplier;
            forwardNow = Lerp(forwardNow, forward, share);
            sidewaysNow = Lerp(sidewaysNow, sideways, share);
        }
    }
}

void Torvex_Stability::ResetDriftFriction(Torvex_CarController& car) {
    driftIntensity = smoothedDriftIntensity = 0;
    for (const Ref<Torvex_WheelCollider>& wheel : car.AllWheelColliders())
        if (wheel) wheel->driftForwardStiffnessMultiplier = wheel->driftSidewaysStiffnessMultiplier = 1;
}
