// How the car controller applies a handling preset to the parts of its car.
#include "engine/physics/rigid_body.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/settings.h"
#include "vehicle/drivetrain/aerodynamics.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/input.h"
#include "vehicle/driving/stability.h"

namespace {

// A value that lies within the range already stays as it is.
void KeepWithin(float& value, float minimum, float maximum) { value = Clamp(value, minimum, maximum); }

// Without applyInertiaScale the car's inertia settings stay as they are, including those from an
// earlier preset.
void Apply(const Torvex_BehaviorType& preset, Torvex_AeroDynamics& aero) {
    if (!preset.applyInertiaScale) return;
    aero.overrideInertiaTensor = true;
    aero.inertiaTensorMode = InertiaTensorMode::Multiplier;
    // A scale of (0, 0, 0) stands for no scaling. A scale with a single zero is passed on as it
    // is.
    aero.inertiaTensorScale = preset.inertiaScale == Vector3::Zero() ? Vector3::One() : preset.inertiaScale;
    // Comes last so that it works with the mode and scale set above.
    aero.RecomputeInertia();
}

// Switches and drift values are replaced outright, but the three helper strengths are only fitted
// into the preset's range, so a car keeps its own tuning where it can. With a range of 0.1 to 0.5,
// a strength of 0.3 stays and 0.8 becomes 0.5. The fitted value overwrites the old one, so a later
// preset with a wider range does not bring 0.8 back.
void Apply(const Torvex_BehaviorType& preset, Torvex_Stability& stability) {
    stability.ABS = preset.ABS;
    stability.ESP = preset.ESP;
    stability.TCS = preset.TCS;
    stability.steeringHelper = preset.steeringHelper;
    stability.tractionHelper = preset.tractionHelper;
    stability.angularDragHelper = preset.angularDragHelper;
    KeepWithin(stability.steerHelperStrength, preset.steeringHelperStrengthMinimum, preset.steeringHelperStrengthMaximum);
    KeepWithin(stability.tractionHelperStrength, preset.tractionHelperStrengthMinimum, preset.tractionHelperStrengthMaximum);
    KeepWithin(stability.angularDragHelperStrength, preset.angularDragHelperMinimum, preset.angularDragHelperMaximum);

    stability.driftAngleLimiter = preset.driftAngleLimiter;
    stability.maxDriftAngle = preset.driftAngleLimit;
    stability.driftAngleCorrectionFactor = preset.driftAngleCorrectionFactor;
    stability.driftYawTorqueMultiplier = preset.driftYawTorqueMultiplier;
    stability.driftForwardForceMultiplier = preset.driftForwardForceMultiplier;
    stability.driftSidewaysForceMultiplier = preset.driftSidewaysForceMultiplier;
    stability.driftMinSpeed = preset.driftMinSpeed;
    stability.driftFullForceSpeed = preset.driftFullForceSpeed;
    stability.driftThrottleYawFactor = preset.driftThrottleYawFactor;
    stability.driftRearSidewaysStiffnessMin = preset.driftRearSidewaysStiffnessMin;
    stability.driftRearForwardStiffnessMin = preset.driftRearForwardStiffnessMin;
    stability.driftFrontSidewaysStiffnessMin = preset.driftFrontSidewaysStiffnessMin;
    stability.driftFrictionResponseSpeed = preset.driftFrictionResponseSpeed;
    stability.driftFrictionRecoverySpeed = preset.driftFrictionRecoverySpeed;
    stability.driftMaxAngularVelocity = preset.driftMaxAngularVelocity;
    stability.driftCounterSteerRecoveryBoost = preset.driftCounterSteerRecoveryBoost;
    stability.driftMomentumMaintenanceForce = preset.driftMomentumMaintenanceForce;
    stability.driftForceSmoothing = preset.driftForceSmoothing;
}

void Apply(const Torvex_BehaviorType& preset, Torvex_Input& input) {
    input.steeringCurve = preset.steeringCurve;
    input.steeringLimiter = preset.limitSteering;
    input.counterSteering = preset.counterSteering;
    // The car's own factor survives if it fits, whereas the curve and the two flags above are
    // replaced.
    KeepWithin(input.counterSteerFactor, preset.counterSteeringMinimum, preset.counterSteeringMaximum);
    input.ResetInputs();
}

void ApplyGrip(const Torvex_BehaviorType& preset, Torvex_WheelCollider& wheel) {
    wheel.driftMode = preset.driftMode;
    // Front or rear is told by the wheel's position in its parent, not by its axle: z above 0
    // takes the _F curves, and exactly 0 counts as rear. The parent's origin therefore has to lie
    // between the axles.
    if (wheel.transform->LocalPosition().z > 0) {
        wheel.SetFrictionCurvesForward(preset.forwardExtremumSlip_F, preset.forwardExtremumValue_F, preset.forwardAsymptoteSlip_F,
                                       preset.forwardAsymptoteValue_F);
        wheel.SetFrictionCurvesSideways(preset.sidewaysExtremumSlip_F, preset.sidewaysExtremumValue_F,
                                        preset.sidewaysAsymptoteSlip_F, preset.sidewaysAsymptoteValue_F);
    } else {
        wheel.SetFrictionCurvesForward(preset.forwardExtremumSlip_R, preset.forwardExtremumValue_R, preset.forwardAsymptoteSlip_R,
                                       preset.forwardAsymptoteValue_R);
        wheel.SetFrictionCurvesSideways(preset.sidewaysExtremumSlip_R, preset.sidewaysExtremumValue_R,
                                        preset.sidewaysAsymptoteSlip_R, preset.sidewaysAsymptoteValue_R);
    }
}

void Apply(const Torvex_BehaviorType& preset, const List<Ref<Torvex_Axle>>& axles) {
    const bool gripToo = axles.size() >= 2;  // the curves are made for cars with a front and a rear axle
    for (const Ref<Torvex_Axle>& axle : axles) {
        if (!axle) continue;
        if (gripToo) {
            // Only a lower bound: with a minimum of 500, a force of 300 becomes 500 while 800
            // stays.
            axle->antirollForce = std::max(axle->antirollForce, preset.antiRollMinimum);
            KeepWithin(axle->steerSpeed, preset.steeringSpeedMinimum, preset.steeringSpeedMaximum);
        }
        for (const Ref<Torvex_WheelCollider>* wheel : {&axle->leftWheelCollider, &axle->rightWheelCollider}) {
            if (!*wheel) continue;
            // Grip depends on the number of axles, but the suspension below is set on every wheel
            // present. It is computed from the wheel's base values, not from the current ones: a
            // base spring of 40000 and a multiplier of 1.5 ask for 60000.
            if (gripToo) ApplyGrip(preset, **wheel);
            (*wheel)->SetSuspensionForces(preset.suspensionSpringMultiplier * (*wheel)->BaseSuspensionSpring,
                                          preset.suspensionDamperMultiplier * (*wheel)->BaseSuspensionDamper);
        }
    }
}

}  // namespace

// The car's own choice wins if it is switched on and its index exists; otherwise the preset
// selected in the settings applies. With 3 presets, an index of -1 or 3 falls back in this way.
// The result can be empty, so callers have to check it.
Ref<Torvex_BehaviorType> Torvex_CarController::GetVehicleBehaviorType() {
    const Torvex_Settings& settings = *TorvexSettings();
    if (useCustomBehavior && customBehaviorIndex >= 0 && customBehaviorIndex < settings.behaviorTypes.Count())
        return settings.behaviorTypes[static_cast<size_t>(customBehaviorIndex)];
    return settings.SelectedBehaviorType();
}

void Torvex_CarController::CheckBehavior() {
    // Such a car keeps its own values whatever preset is selected.
    if (ineffectiveBehavior) return;
    const bool own = useCustomBehavior && customBehaviorIndex >= 0 && GetVehicleBehaviorType();
    // The routine starts only if there is a preset to apply. An own index beyond the list does not
    // prevent it, as the lookup then falls back to the selected one.
    if (own || TorvexSettings()->SelectedBehaviorType()) StartRoutine(ApplyBehavior());
}

Routine Torvex_CarController::ApplyBehavior() {
    co_await PhysicsStep();
    // Looked up after the wait, because the choice may have changed or gone since CheckBehavior
    // asked.
    const Ref<Torvex_BehaviorType> preset = GetVehicleBehaviorType();
    if (!preset) co_return;

    if (TorvexSettings()->useFixedWheelColliders) ConfigureWheelSubsteps();
    ApplyBehaviorValues(*preset);
}

// Only the rigid body is required; each other part is skipped if the car has none. Values are
// written straight into the parts, and nothing here keeps the old ones for a return.
void Torvex_CarController::ApplyBehaviorValues(const Torvex_BehaviorType& preset) {
    Rigid()->SetAngularDamping(preset.angularDrag);
    if (AeroDynamics()) Apply(preset, *AeroDynamics());
    if (Stability()) Apply(preset, *Stability());
    if (Inputs()) Apply(preset, *Inputs());
    if (AxleManager()) Apply(preset, AxleManager()->Axles());
    if (Gearbox()) {
        Gearbox()->shiftThreshold = preset.gearShiftingThreshold;
        // The shifting time is fitted into a range, so gearboxes can still differ under one
        // preset, while the threshold is the same for all.
        KeepWithin(Gearbox()->shiftingTime, preset.gearShiftingDelayMinimum, preset.gearShiftingDelayMaximum);
    }
    for (const Ref<Torvex_Differential>& differential : Differentials())
        if (differential) differential->differentialType = preset.differentialType;
}

// --- how finely the wheels are computed ---

WheelSubsteps Torvex_CarController::GetWheelSubstepValues(Torvex_WheelSubstepProfile profile) {
    switch (profile) {
        case Torvex_WheelSubstepProfile::Arcade: return {20, 10, 6};
        case Torvex_WheelSubstepProfile::OffRoad: return {10, 14, 10};
        case Torvex_WheelSubstepProfile::HighSpeed: return {30, 22, 16};
        // Realistic has no case of its own and gets these values, as does a profile not named
        // above.
        default: return {10, 12, 8};
    }
}

void Torvex_CarController::ConfigureWheelSubsteps() {
    Torvex_WheelSubstepProfile profile = Torvex_WheelSubstepProfile::Realistic;
    // The car's override comes first, then its preset, and Realistic remains when there is
    // neither.
    if (overrideWheelSubstepProfile) profile = wheelSubstepProfile;
    else if (const Ref<Torvex_BehaviorType> preset = GetVehicleBehaviorType()) profile = preset->wheelSubstepProfile;
    const WheelSubsteps values = GetWheelSubstepValues(profile);
    // Searches for the first wheel that has a collider, since entries can be empty. If there is
    // none, nothing is configured.
    for (const Ref<Torvex_WheelCollider>& wheel : AllWheelColliders())
        if (wheel && wheel->WheelCollider()) {  // one speaks for all wheels of the car
            // Up to the threshold speed the first count of substeps applies, beyond it the second.
            wheel->WheelCollider()->ConfigureVehicleSubsteps(values.speedThreshold, values.below, values.above);
            return;
        }
}

void Torvex_CarController::ReapplyWheelSubsteps() {
    // An inactive car is passed over, and nothing is remembered for when it becomes active.
    if (TorvexSettings()->useFixedWheelColliders && IsObjectActive()) StartRoutine(ConfigureWheelSubstepsLater());
}
Routine Torvex_CarController::ConfigureWheelSubstepsLater() {
    co_await PhysicsStep();
    // The profile is worked out only after the physics step, so a change made while waiting still
    // counts.
    ConfigureWheelSubsteps();
}
