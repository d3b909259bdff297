#include "vehicle/driving/stability.h"

#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/settings.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE_ENUM(ESPMode, Normal, Sport);
DESCRIBE(Torvex_Stability) {
    Order(-1);
    Field("ABS", &Torvex_Stability::ABS);
    Field("ESP", &Torvex_Stability::ESP);
    Field("TCS", &Torvex_Stability::TCS);
    Field("engageABSThreshold", &Torvex_Stability::engageABSThreshold);
    Field("espDeadband", &Torvex_Stability::espDeadband);
    Field("espMode", &Torvex_Stability::espMode);
    Field("preserveSpeedFactor", &Torvex_Stability::preserveSpeedFactor);
    Field("espDeactivationDeadband", &Torvex_Stability::espDeactivationDeadband);
    Field("espMinInterventionTime", &Torvex_Stability::espMinInterventionTime);
    Field("espMinNoticeableBrakeTorque", &Torvex_Stability::espMinNoticeableBrakeTorque);
    Field("espUIMinHoldTime", &Torvex_Stability::espUIMinHoldTime);
    Field("understeerGradient", &Torvex_Stability::understeerGradient);
    Field("estimatedMu", &Torvex_Stability::estimatedMu);
    Field("espPGain", &Torvex_Stability::espPGain);
    Field("espDGain", &Torvex_Stability::espDGain);
    Field("yawRateTimeConstant", &Torvex_Stability::yawRateTimeConstant);
    Field("espModeCommitTime", &Torvex_Stability::espModeCommitTime);
    Field("sideslipMaxAngle", &Torvex_Stability::sideslipMaxAngle);
    Field("sideslipMaxRate", &Torvex_Stability::sideslipMaxRate);
    Field("engageTCSThreshold", &Torvex_Stability::engageTCSThreshold);
    Field("ABSIntensity", &Torvex_Stability::ABSIntensity);
    Field("ESPIntensity", &Torvex_Stability::ESPIntensity);
    Field("TCSIntensity", &Torvex_Stability::TCSIntensity);
    Field("steeringHelper", &Torvex_Stability::steeringHelper);
    Field("tractionHelper", &Torvex_Stability::tractionHelper);
    Field("angularDragHelper", &Torvex_Stability::angularDragHelper);
    Field("driftAngleLimiter", &Torvex_Stability::driftAngleLimiter);
    Field("espBrakeSmoothing", &Torvex_Stability::espBrakeSmoothing);
    Field("maxDriftAngle", &Torvex_Stability::maxDriftAngle);
    Field("driftAngleCorrectionFactor", &Torvex_Stability::driftAngleCorrectionFactor);
    Field("steerHelperStrength", &Torvex_Stability::steerHelperStrength);
    Field("tractionHelperStrength", &Torvex_Stability::tractionHelperStrength);
    Field("angularDragHelperStrength", &Torvex_Stability::angularDragHelperStrength);
    Field("minSpeedHelperStrength", &Torvex_Stability::minSpeedHelperStrength);
    Field("maxSpeedHelperStrength", &Torvex_Stability::maxSpeedHelperStrength);
    Field("fullHelperSpeed", &Torvex_Stability::fullHelperSpeed);
    Field("minSteerAngleForAssist", &Torvex_Stability::minSteerAngleForAssist);
    Field("steerAssistMinSpeed", &Torvex_Stability::steerAssistMinSpeed);
    Field("steerAssistMaxSpeed", &Torvex_Stability::steerAssistMaxSpeed);
    Field("highSpeedThreshold", &Torvex_Stability::highSpeedThreshold);
    Field("highSpeedSafetyRange", &Torvex_Stability::highSpeedSafetyRange);
    Field("driftForceSmoothing", &Torvex_Stability::driftForceSmoothing);
    Field("steerHelperForceSmoothing", &Torvex_Stability::steerHelperForceSmoothing);
    Field("driftYawTorqueMultiplier", &Torvex_Stability::driftYawTorqueMultiplier);
    Field("driftForwardForceMultiplier", &Torvex_Stability::driftForwardForceMultiplier);
    Field("driftSidewaysForceMultiplier", &Torvex_Stability::driftSidewaysForceMultiplier);
    Field("driftMinSpeed", &Torvex_Stability::driftMinSpeed);
    Field("driftFullForceSpeed", &Torvex_Stability::driftFullForceSpeed);
    Field("driftThrottleYawFactor", &Torvex_Stability::driftThrottleYawFactor);
    Field("driftRearSidewaysStiffnessMin", &Torvex_Stability::driftRearSidewaysStiffnessMin);
    Field("driftRearForwardStiffnessMin", &Torvex_Stability::driftRearForwardStiffnessMin);
    Field("driftFrontSidewaysStiffnessMin", &Torvex_Stability::driftFrontSidewaysStiffnessMin);
    Field("driftFrictionResponseSpeed", &Torvex_Stability::driftFrictionResponseSpeed);
    Field("driftFrictionRecoverySpeed", &Torvex_Stability::driftFrictionRecoverySpeed);
    Field("driftMaxAngularVelocity", &Torvex_Stability::driftMaxAngularVelocity);
    Field("driftCounterSteerRecoveryBoost", &Torvex_Stability::driftCounterSteerRecoveryBoost);
    Field("driftMomentumMaintenanceForce", &Torvex_Stability::driftMomentumMaintenanceForce);
}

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
    espGeometryCached = false;
    wheelForces.clear();
}

void Torvex_Stability::FixedUpdate() {
    if (!CarController()) return;
    Torvex_CarController& car = *CarController();
    frontAxle = car.FrontAxle();
    rearAxle = car.RearAxle();

    groundedFactor = car.IsGrounded() ? groundedFactor + 0.5f * Time::PhysicsDelta() : 0;
    groundedFactor = car.handbrakeInput_V > 0.5f ? 0.35f : Clamp01(groundedFactor);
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
            if (std::abs((*wheel)->ForwardSlip()) * axle->brakeInput < engageABSThreshold) continue;
            (*wheel)->CutBrakeABS(cut);
            ABSEngaged = true;
        }
}
