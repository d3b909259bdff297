#pragma once

#include "engine/math/curve.h"
#include "engine/math/vector.h"
#include "vehicle/core/drivetrain_types.h"
#include "vehicle/core/wheel_substeps.h"

// A complete handling preset. The car controller copies its values into the parts of the car; of a pair of minimum and
// maximum it is the part's own value that is kept within them.
class Torvex_BehaviorType : public Object {
public:
    std::string behaviorName = "New Behavior";

    bool ABS = true;
    bool ESP = true;
    bool TCS = true;
    bool steeringHelper = true;
    bool tractionHelper = true;
    bool angularDragHelper = false;

    bool driftMode = false;
    bool driftAngleLimiter = false;
    float driftAngleLimit = 30;                   // degrees, 0 to 90
    float driftAngleCorrectionFactor = 3;         // 0 to 10
    float driftYawTorqueMultiplier = 0.7f;        // 0 to 3
    float driftForwardForceMultiplier = 2000;     // 0 to 5000
    float driftSidewaysForceMultiplier = 1500;    // 0 to 4000
    float driftMinSpeed = 20;                     // km/h, 0 to 60
    float driftFullForceSpeed = 80;               // km/h, 20 to 150
    float driftThrottleYawFactor = 0.3f;          // 0 to 1
    float driftRearSidewaysStiffnessMin = 0.45f;  // 0.1 to 1
    float driftRearForwardStiffnessMin = 0.8f;    // 0.5 to 1
    float driftFrontSidewaysStiffnessMin = 0.9f;  // 0.5 to 1.2
    float driftFrictionResponseSpeed = 8;         // 1 to 20
    float driftFrictionRecoverySpeed = 4;         // 1 to 20
    float driftMaxAngularVelocity = 120;          // degrees per second, 0 to 360; 0: no limit
    float driftCounterSteerRecoveryBoost = 2;     // 1 to 5
    float driftMomentumMaintenanceForce = 800;    // 0 to 3000
    float driftForceSmoothing = 8;                // 1 to 20

    Curve steeringCurve = Curve::Linear({{0, 1}, {100, 0.2f}, {200, 0.15f}});  // factor on the steering, by km/h
    float steeringSensitivity = 1;                                             // nobody reads it
    bool counterSteering = true;
    bool limitSteering = true;
    DifferentialType differentialType = DifferentialType::Open;
    float counterSteeringMinimum = 0.5f, counterSteeringMaximum = 1;
    float steeringSpeedMinimum = 0.5f, steeringSpeedMaximum = 1;
    float steeringHelperStrengthMinimum = 0.1f, steeringHelperStrengthMaximum = 1;  // 0 to 1, as the next three pairs
    float tractionHelperStrengthMinimum = 0.1f, tractionHelperStrengthMaximum = 1;
    float angularDrag = 0.1f;  // damping of the body, 0 to 10
    float angularDragHelperMinimum = 0.1f, angularDragHelperMaximum = 1;

    bool applyInertiaScale = false;
    Vector3 inertiaScale = Vector3::One();  // pitch, yaw, roll; all 0: as if 1
    float suspensionSpringMultiplier = 1;   // 0.25 to 3
    float suspensionDamperMultiplier = 1;   // 0.25 to 3
    Torvex_WheelSubstepProfile wheelSubstepProfile = Torvex_WheelSubstepProfile::Realistic;
    float antiRollMinimum = 500;
    float gearShiftingThreshold = 0.8f;                                       // 0.1 to 0.9
    float gearShiftingDelayMinimum = 0.15f, gearShiftingDelayMaximum = 0.5f;  // seconds, 0 to 1

    // Friction curves of the front and the rear wheels.
    float forwardExtremumSlip_F = 0.4f, forwardExtremumValue_F = 1;
    float forwardAsymptoteSlip_F = 0.8f, forwardAsymptoteValue_F = 0.5f;
    float forwardExtremumSlip_R = 0.4f, forwardExtremumValue_R = 0.95f;
    float forwardAsymptoteSlip_R = 0.75f, forwardAsymptoteValue_R = 0.5f;
    float sidewaysExtremumSlip_F = 0.4f, sidewaysExtremumValue_F = 1;
    float sidewaysAsymptoteSlip_F = 0.5f, sidewaysAsymptoteValue_F = 0.75f;
    float sidewaysExtremumSlip_R = 0.4f, sidewaysExtremumValue_R = 1.05f;
    float sidewaysAsymptoteSlip_R = 0.5f, sidewaysAsymptoteValue_R = 0.8f;
};
