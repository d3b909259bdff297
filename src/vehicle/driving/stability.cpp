/*
 * Runs the driving aids once per physics step. FixedUpdate first works out how firmly the car
 * stands and how far the handbrake weakens the aids, then calls those that are switched on, and
 * last either drifts or restores the tyres' grip. The aids share the axles fetched at the start of
 * the step and currentStabilityFactor, so both must be set before the first of them runs. The
 * traction and brake aids here look at the slip of single wheels and ask the wheel itself to cut
 * its torque.
 */
#include "vehicle/driving/stability.h"

#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/settings.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE_ENUM(ESPMode, Normal, Sport);
// Settings are listed here; what the aids work out while running, such as ESPEngaged,
// groundedFactor or driftIntensity, is left out.
DESCRIBE(Torvex_Stability) {
    Order(-1);
    FIELD(ABS);
    FIELD(ESP);
    FIELD(TCS);
    FIELD(engageABSThreshold);
    FIELD(espDeadband);
    FIELD(espMode);
    FIELD(preserveSpeedFactor);
    FIELD(espDeactivationDeadband);
    FIELD(espMinInterventionTime);
    FIELD(espMinNoticeableBrakeTorque);
    FIELD(espUIMinHoldTime);
    FIELD(understeerGradient);
    FIELD(estimatedMu);
    FIELD(espPGain);
    FIELD(espDGain);
    FIELD(yawRateTimeConstant);
    FIELD(espModeCommitTime);
    FIELD(sideslipMaxAngle);
    FIELD(sideslipMaxRate);
    FIELD(engageTCSThreshold);
    FIELD(ABSIntensity);
    FIELD(ESPIntensity);
    FIELD(TCSIntensity);
    FIELD(steeringHelper);
    FIELD(tractionHelper);
    FIELD(angularDragHelper);
    FIELD(driftAngleLimiter);
    FIELD(espBrakeSmoothing);
    FIELD(maxDriftAngle);
    FIELD(driftAngleCorrectionFactor);
    FIELD(steerHelperStrength);
    FIELD(tractionHelperStrength);
    FIELD(angularDragHelperStrength);
    FIELD(minSpeedHelperStrength);
    FIELD(maxSpeedHelperStrength);
    FIELD(fullHelperSpeed);
    FIELD(minSteerAngleForAssist);
    FIELD(steerAssistMinSpeed);
    FIELD(steerAssistMaxSpeed);
    FIELD(highSpeedThreshold);
    FIELD(highSpeedSafetyRange);
    FIELD(driftForceSmoothing);
    FIELD(steerHelperForceSmoothing);
    FIELD(driftYawTorqueMultiplier);
    FIELD(driftForwardForceMultiplier);
    FIELD(driftSidewaysForceMultiplier);
    FIELD(driftMinSpeed);
    FIELD(driftFullForceSpeed);
    FIELD(driftThrottleYawFactor);
    FIELD(driftRearSidewaysStiffnessMin);
    FIELD(driftRearForwardStiffnessMin);
    FIELD(driftFrontSidewaysStiffnessMin);
    FIELD(driftFrictionResponseSpeed);
    FIELD(driftFrictionRecoverySpeed);
    FIELD(driftMaxAngularVelocity);
    FIELD(driftCounterSteerRecoveryBoost);
    FIELD(driftMomentumMaintenanceForce);
}

// The comma stores this component in the car's slot and then returns true, whatever was in the
// slot before.
bool Torvex_Stability::JoinCar(Torvex_CarController& car) { return car.Stability() = this, true; }

void Torvex_Stability::Reload() {
    groundedFactor = 0;
    currentStabilityFactor = 1;
    previousGroundedScaling = 1;
    previousGroundedWheelCount = 4;
    driftIntensity = smoothedDriftIntensity = 0;
    ABSEngaged = ESPEngaged = ESPIndicatorEngaged = TCSEngaged = false;
    debugYawActualDegS = debugYawRefDegS = debugYawErrorDegS = debugSideslipAngleDeg = debugSideslipRateDegS = 0;
    debugActiveWheelIndex = -1;
    debugIsOversteer = false;
    // Makes RunESP measure wheelbase, track and radius again, as the wheels may have changed.
    espGeometryCached = false;
    wheelForces.clear();
}

void Torvex_Stability::FixedUpdate() {
    if (!CarController()) return;
    Torvex_CarController& car = *CarController();
    frontAxle = car.FrontAxle();
    rearAxle = car.RearAxle();

    // Grows by 0.5 per second on the ground, so a landed car needs two seconds to reach 1, and
    // falls to 0 at once in the air.
    groundedFactor = car.IsGrounded() ? groundedFactor + 0.5f * Time::PhysicsDelta() : 0;
    // A handbrake pulled more than halfway replaces the value with 0.35, even in the air. As this
    // is stored, the climb goes on from 0.35 after release if the car is on the ground.
    groundedFactor = car.handbrakeInput_V > 0.5f ? 0.35f : Clamp01(groundedFactor);
    // A handbrake at 0.25 leaves the aids 0.75 of their strength, and a full one leaves none, so
    // that the driver can slide the car on purpose.
    currentStabilityFactor = Clamp01(1 - car.handbrakeInput_V);

    if (ESP) RunESP(car);
    if (TCS) RunTCS(car);
    if (ABS) RunABS(car);
    if (steeringHelper) SteeringHelper(car);
    if (tractionHelper) TractionHelper(car);
    if (angularDragHelper) AngularDragHelper(car);
    if (driftAngleLimiter) LimitDriftAngle(car);

    const Ref<Torvex_BehaviorType> preset = car.GetVehicleBehaviorType();
    if (preset && preset->driftMode) Drift(car);
    else ResetDriftFriction(car);
}

void Torvex_Stability::RunTCS(Torvex_CarController& car) {
    TCSEngaged = false;
    if (car.direction == 0) return;
    const float cut = TCSIntensity * currentStabilityFactor;
    for (const Ref<Torvex_Axle>& axle : car.PoweredAxles())
        for (const Ref<Torvex_WheelCollider>* wheel : {&axle->leftWheelCollider, &axle->rightWheelCollider}) {
            if (!*wheel || !(*wheel)->isGrounded) continue;
            const float slip = (*wheel)->ForwardSlip();
            // Only slip in the direction of travel counts as spinning. With direction 1 and a
            // threshold of 0.35, a slip of 0.4 is cut and one of -0.4, a wheel that lags behind,
            // is left to the ABS.
            if (std::abs(slip) < engageTCSThreshold || Sign(slip) != static_cast<float>(car.direction)) continue;
            (*wheel)->CutTractionTCS(cut);
            TCSEngaged = true;
        }
}

void Torvex_Stability::RunABS(Torvex_CarController& car) {
    ABSEngaged = false;
    const float cut = ABSIntensity * currentStabilityFactor;
    for (const Ref<Torvex_Axle>& axle : car.BrakedAxles())
        for (const Ref<Torvex_WheelCollider>* wheel : {&axle->leftWheelCollider, &axle->rightWheelCollider}) {
            if (!*wheel || !(*wheel)->isGrounded) continue;
            // The pedal weighs the slip: at a threshold of 0.5 a full pedal needs a slip of 0.5, a
            // half one a slip of 1. With the pedal released the product is 0, so a positive
            // threshold is not reached.
            if (std::abs((*wheel)->ForwardSlip()) * axle->brakeInput < engageABSThreshold) continue;
            (*wheel)->CutBrakeABS(cut);
            ABSEngaged = true;
        }
}
