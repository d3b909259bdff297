/*
 * Carries a resolved physics spec into the parts of an inactive car. The entry point finds each
 * required part, refuses the car if one is absent, and hands the part to a small function that
 * copies or scales its values. Engine, gearbox and clutch come first, then the body and chassis,
 * then steering. Some values replace the template's and others multiply them, so the result
 * depends on the car being fresh from its template.
 */
#include "vehicle_bridge/physics/physics_applier.h"

#include "cars/performance/physics_resolver.h"
#include "engine/core/type_name.h"
#include "engine/physics/rigid_body.h"
#include "engine/text/format.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/mean.h"
#include "vehicle/drivetrain/aerodynamics.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/clutch.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/limiter.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/stability.h"
#include "vehicle_bridge/assists/dynamic_steering.h"
#include "vehicle_bridge/physics/behavior_baseline.h"
#include "vehicle_bridge/physics/center_of_mass.h"
#include "vehicle_bridge/physics/drivetrain.h"

namespace {

[[noreturn]] void RefuseCar(const std::string& why) { throw std::logic_error("[CarPhysicsApplier] " + why); }

template <class T>
T& GetRequired(const SceneObject& car) {
    const Ref<T> part = car.GetInChildren<T>(true);
    if (!part) RefuseCar(car.name + " altında " + TypeName(typeid(T)) + " yok.");
    return *part;
}

// Pointers, because callers write to the wheels even where the axle itself is const.
std::array<Torvex_WheelCollider*, 2> AxleWheels(const Torvex_Axle& axle) {
    return {&*axle.leftWheelCollider, &*axle.rightWheelCollider};
}

DrivetrainType ToDrivetrainType(CarDrivetrain drivetrain) {
    switch (drivetrain) {
        case CarDrivetrain::FWD: return DrivetrainType::FWD;
        case CarDrivetrain::RWD: return DrivetrainType::RWD;
        case CarDrivetrain::AWD: return DrivetrainType::AWD;
    }
    // Reached only by a value outside the enum, such as one cast from a bad number.
    throw std::out_of_range("drivetrain");
}

// --- from the engine to the axles ---

// Straight lines through the points, in shares of the peak.
Curve TorqueShares(const CarPhysicsSpec& spec) {
    // A slope needs two points; with fewer, the tangents below would have nothing to come from.
    if (spec.TorqueCurveRpm.size() < 2) RefuseCar(spec.CarName + ": tork eğrisinde en az iki nokta olmalı.");
    List<CurveKey> keys;
    for (size_t i = 0; i < spec.TorqueCurveRpm.size(); ++i)
        keys.push_back({spec.TorqueCurveRpm[i], spec.TorqueCurveNm[i] / spec.PeakTorqueNm()});
    // Both ends of a segment get its slope, which keeps it straight. From 0.5 at 1000 rpm to 1 at
    // 3000 rpm that is 0.5 / 2000 = 0.00025 per rpm. Neighbouring points need different rpm, or
    // the division has no finite result.
    for (size_t i = 1; i < keys.size(); ++i)
        keys[i - 1].outTangent = keys[i].inTangent = (keys[i].value - keys[i - 1].value) / (keys[i].time - keys[i - 1].time);
    // The outer sides of the first and last key have no segment of their own and borrow the slope
    // of the nearest one.
    keys.front().inTangent = keys.front().outTangent;
    keys.back().outTangent = keys.back().inTangent;
    return Curve(std::move(keys));
}

void ApplyEngine(Torvex_Engine& engine, const CarPhysicsSpec& spec) {
    engine.NMCurve = TorqueShares(spec);
    engine.autoCreateNMCurve = false;
    engine.maximumTorqueAsNM = spec.PeakTorqueNm();
    engine.peakRPM = spec.PeakTorqueRpm();
    engine.minEngineRPM = spec.IdleRpm;
    engine.maxEngineRPM = spec.RedlineRpm;
    engine.autoCalculateDifferentialRatio = spec.AutoFinalDrive;
    engine.maximumSpeed = spec.MaximumSpeedKmh;
}

void ApplyFinalDrive(TorvexDrivetrain& drivetrain, const CarPhysicsSpec& spec) {
    // With an automatic final drive the ratios stay as they are; ApplyEngine has already passed
    // the flag on to the engine.
    if (spec.AutoFinalDrive) return;
    drivetrain.frontDifferential->finalDriveRatio = drivetrain.rearDifferential->finalDriveRatio = spec.FinalDrive;
}

void ApplyGearbox(Torvex_Gearbox& gearbox, const CarPhysicsSpec& spec) {
    gearbox.gearRatios = spec.GearRatios;
    gearbox.shiftUpRPM = spec.ShiftUpRpm;
    gearbox.shiftDownRPM = spec.ShiftDownRpm;
    gearbox.shiftingTime = spec.ShiftingTime;
}

void ApplySpeedLimiter(const SceneObject& car, const Torvex_Gearbox& gearbox, const CarPhysicsSpec& spec) {
    // A limit of 0 or less means that the car gets no limiter at all.
    if (spec.SpeedLimitKmh <= 0) return;
    if (car.GetInChildren<Torvex_Limiter>(true)) RefuseCar(spec.CarName + ": prefab'da zaten Torvex_Limiter var.");
    const Ref<Torvex_Limiter> limiter = SceneObject::Make("Torvex_Limiter", gearbox.transform->Parent())->Add<Torvex_Limiter>();
    limiter->autoSet = false;
    // One entry for each gear, all alike: six ratios and a limit of 250 give six times 250.
    limiter->limitSpeedAtGear = List<float>(spec.GearRatios.size(), spec.SpeedLimitKmh);
}

void ApplyClutch(Torvex_Clutch& clutch, const CarPhysicsSpec& spec) {
    clutch.clutchInertia = spec.ClutchInertia;
    clutch.pressClutchWhileShiftingGears = spec.PressClutchWhileShifting;
}

// --- body and chassis ---

void ApplyAerodynamics(Torvex_AeroDynamics& aero, const CarPhysicsSpec& spec) {
    aero.airResistance = spec.AirResistance;
    aero.wheelResistance = spec.WheelResistance;
    aero.downForce = spec.DownForce;
}

void ApplyStability(Torvex_Stability& stability, const CarPhysicsSpec& spec) {
    stability.engageTCSThreshold = spec.TcsSlipThreshold;
    stability.engageABSThreshold = spec.AbsSlipThreshold;
}

void SetAxleRadius(const Torvex_Axle& axle, float radius) {
    if (radius <= 0) RefuseCar(Format("{0} için geçersiz teker yarıçapı: {1}.", axle.object->name, radius));
    for (Torvex_WheelCollider* wheel : AxleWheels(axle)) wheel->WheelCollider()->radius = radius;
}

void ApplyAxle(Torvex_Axle& axle, const CarPhysicsSpec& spec, float gripFactor, float suspensionFactor) {
    for (Torvex_WheelCollider* wheel : AxleWheels(axle)) {
        // Grip, spring and damper are scaled in place, so a second run on the same car would
        // compound them: a factor of 1.1 would become 1.21.
        wheel->grip *= gripFactor;
        wheel->WheelCollider()->suspensionSpring.spring *= spec.SuspensionSpringMultiplier * suspensionFactor;
        wheel->WheelCollider()->suspensionSpring.damper *= spec.SuspensionDamperMultiplier * suspensionFactor;
    }
    // An anti-roll force of 0 keeps the template's.
    if (spec.AntiRollForce > 0) axle.antirollForce = spec.AntiRollForce;
}

// All brakes together give the wanted deceleration; the handbrake stays as strong as it was.
void ApplyBrakes(const SceneObject& car, const CarPhysicsSpec& spec) {
    const List<Ref<Torvex_Axle>> axles = car.GetAllInChildren<Torvex_Axle>(true);
    Mean radius;
    for (const auto& wheel : car.GetAllInChildren<Torvex_WheelCollider>(true)) radius.Add(wheel->WheelCollider()->radius);
    float shares = 0;
    for (const Ref<Torvex_Axle>& axle : axles) shares += axle->brakeMultiplier;

    // Torque is force times radius, divided among the axles by their multipliers. A mean radius of
    // 0.35 m, 1 g and 1500 kg need about 5150 Nm; with multipliers of 1 and 0.5 each axle gets
    // 5150 / 1.5, about 3433 Nm.
    const float torque = radius.Get() * spec.BrakeDecelG * CarPhysicsApplier::Gravity * spec.MassKg / shares;
    if (!std::isfinite(torque) || torque <= 0) return;  // no wheels, or none that brakes: the template's brakes stay
    for (const Ref<Torvex_Axle>& axle : axles) {
        // Keeps the product of torque and handbrake multiplier: 3000 Nm times 2 becomes 6000 Nm
        // times 1. It has to run before the next line overwrites the old torque.
        axle->handbrakeMultiplier *= axle->maxBrakeTorque / torque;
        axle->maxBrakeTorque = torque;
    }
}

void ApplyChassis(SceneObject& car, const TorvexDrivetrain& drivetrain, const CarPhysicsSpec& spec) {
    Torvex_Axle& front = *drivetrain.FrontAxle();
    Torvex_Axle& rear = *drivetrain.RearAxle();
    // The order matters here. ApplyBrakes sums this multiplier and averages the wheel radii, and
    // the centre of mass is placed above a ground height measured with those radii, so both must
    // be final first.
    rear.brakeMultiplier = spec.RearBrakeMultiplier;
    if (!spec.KeepPrefabWheelRadius) {
        SetAxleRadius(front, spec.FrontWheelRadius);
        SetAxleRadius(rear, spec.RearWheelRadius);
    }
    // One of the two is enough; the other, left at 0, keeps the template's value.
    if (spec.CenterOfMassFrontShare > 0 || spec.CenterOfMassHeightM > 0)
        CarCenterOfMass::PlaceBeforeActivation(car, spec.CenterOfMassFrontShare, spec.CenterOfMassHeightM,
                                               spec.CenterOfMassMovesInertia);
    ApplyAxle(front, spec, spec.FrontGripMultiplier, spec.FrontSuspensionMultiplier);
    ApplyAxle(rear, spec, spec.RearGripMultiplier, spec.RearSuspensionMultiplier);
    ApplyBrakes(car, spec);
}

void ApplySteering(Torvex_DynamicAxleSteerAngle& steering, const CarPhysicsSpec& spec) {
    if (spec.Steering) steering.ApplyTuning(*spec.Steering);
    // Written after the tuning, so the spec's multiplier is the one that stays, and it is set even
    // without a tuning.
    steering.agilityMultiplier = spec.AgilityMultiplier;
}

}  // namespace

void CarPhysicsApplier::ApplyBeforeActivation(SceneObject& car, const CarPhysicsSpec& spec,
                                              const Ref<CarBehaviorBaseline_SO>& baseline) {
    // Checked before anything is written, so a car refused here is left untouched, unlike one
    // refused further down.
    if (car.IsActive()) RefuseCar(car.name + " aktif; fizik Torvex Awake'ten önce uygulanmalı.");
    if (baseline) {
        GetRequired<Torvex_CarController>(car).ineffectiveBehavior = true;
        car.Add<CarBehaviorBaselineApplier>()->Configure(baseline->behavior);
    }
    TorvexDrivetrain& drivetrain = GetRequired<TorvexDrivetrain>(car);
    // Has to come before the car wakes, because the drivetrain reads its type in Awake and throws
    // if it is changed later.
    drivetrain.SetDrivetrainBeforeAwake(ToDrivetrainType(spec.Drivetrain));
    GetRequired<RigidBody>(car).SetMass(spec.MassKg);
    ApplyEngine(GetRequired<Torvex_Engine>(car), spec);
    ApplyFinalDrive(drivetrain, spec);
    ApplyGearbox(GetRequired<Torvex_Gearbox>(car), spec);
    // Runs while the limiter is still absent; the one it adds would make a second call refuse the
    // car.
    ApplySpeedLimiter(car, GetRequired<Torvex_Gearbox>(car), spec);
    ApplyClutch(GetRequired<Torvex_Clutch>(car), spec);
    ApplyAerodynamics(GetRequired<Torvex_AeroDynamics>(car), spec);
    ApplyStability(GetRequired<Torvex_Stability>(car), spec);
    ApplyChassis(car, drivetrain, spec);
    for (const auto& steering : car.GetAllInChildren<Torvex_DynamicAxleSteerAngle>(true)) ApplySteering(*steering, spec);
}
