/*
 * Describes the handling preset and the wheel substep profiles to the engine, name by name. It
 * holds no values and no logic: the defaults are the initialisers in the class, and the fields
 * stand here in the same order as there.
 */
#include "vehicle/core/behavior_type.h"

#include "engine/members/describe.h"

// A profile added to the enum has to be added to this list too, or it stays undescribed.
DESCRIBE_ENUM(Torvex_WheelSubstepProfile, Realistic, Arcade, OffRoad, HighSpeed);

// Each data member of the preset has its line here, so a new member needs one as well.
DESCRIBE(Torvex_BehaviorType) {
    FIELD(behaviorName);
    FIELD(ABS);
    FIELD(ESP);
    FIELD(TCS);
    FIELD(steeringHelper);
    FIELD(tractionHelper);
    FIELD(angularDragHelper);
    FIELD(driftMode);
    FIELD(driftAngleLimiter);
    FIELD(driftAngleLimit);
    FIELD(driftAngleCorrectionFactor);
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
    FIELD(driftForceSmoothing);
    // By default the factor falls in straight lines between its points: at 50 km/h, halfway from 1
    // to 0.2, it is 0.6.
    FIELD(steeringCurve);
    FIELD(steeringSensitivity);
    FIELD(counterSteering);
    FIELD(limitSteering);
    FIELD(differentialType);
    FIELD(counterSteeringMinimum);
    FIELD(counterSteeringMaximum);
    FIELD(steeringSpeedMinimum);
    FIELD(steeringSpeedMaximum);
    FIELD(steeringHelperStrengthMinimum);
    FIELD(steeringHelperStrengthMaximum);
    FIELD(tractionHelperStrengthMinimum);
    FIELD(tractionHelperStrengthMaximum);
    FIELD(angularDrag);
    FIELD(angularDragHelperMinimum);
    FIELD(angularDragHelperMaximum);
    FIELD(applyInertiaScale);
    FIELD(inertiaScale);
    FIELD(suspensionSpringMultiplier);
    FIELD(suspensionDamperMultiplier);
    FIELD(wheelSubstepProfile);
    // Unlike the pairs around it, this minimum has no maximum, so it sets a lower limit only.
    FIELD(antiRollMinimum);
    FIELD(gearShiftingThreshold);
    FIELD(gearShiftingDelayMinimum);
    FIELD(gearShiftingDelayMaximum);
    // Each curve is a peak followed by a plateau: with the front defaults the value is 1 at a slip
    // of 0.4 and has dropped to 0.5 at 0.8.
    FIELD(forwardExtremumSlip_F);
    FIELD(forwardExtremumValue_F);
    FIELD(forwardAsymptoteSlip_F);
    FIELD(forwardAsymptoteValue_F);
    FIELD(forwardExtremumSlip_R);
    FIELD(forwardExtremumValue_R);
    FIELD(forwardAsymptoteSlip_R);
    FIELD(forwardAsymptoteValue_R);
    FIELD(sidewaysExtremumSlip_F);
    FIELD(sidewaysExtremumValue_F);
    FIELD(sidewaysAsymptoteSlip_F);
    FIELD(sidewaysAsymptoteValue_F);
    FIELD(sidewaysExtremumSlip_R);
    FIELD(sidewaysExtremumValue_R);
    FIELD(sidewaysAsymptoteSlip_R);
    FIELD(sidewaysAsymptoteValue_R);
}
