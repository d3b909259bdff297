/*
 * Turns a car's live physics values into key and value texts, and compares two such sets. Capture
 * walks the parts in a fixed order and gives each a section, whose prefix goes before the field
 * names. The overloads of Dumped turn each value into text, and lists, vectors and curves are
 * built from the simpler ones. ToText and Parse carry the entries to plain lines and back into a
 * map, and Diff lists the keys whose texts differ. Nothing is written to the car.
 */
#include "vehicle_bridge/physics/physics_dump.h"

#include "engine/physics/rigid_body.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/ground_materials.h"
#include "vehicle/drivetrain/aerodynamics.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/clutch.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/limiter.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/input.h"
#include "vehicle/driving/stability.h"
#include "vehicle_bridge/physics/center_of_mass.h"
#include "vehicle_bridge/physics/drivetrain.h"

namespace {

// --- values as texts ---

std::string Dumped(float value) { return ToText(value, "0.#####"); }
std::string Dumped(bool value) { return value ? "1" : "0"; }
std::string Dumped(int value) { return std::to_string(value); }
std::string Dumped(const std::string& text) { return text; }
// Only time and value are kept, so two curves that differ just in their tangents give the same
// text.
std::string Dumped(const CurveKey& key) { return Dumped(key.time) + ":" + Dumped(key.value); }

// The constraint limits this to enums; without it, a type lacking its own overload would land here
// and fail inside EnumName.
template <class E>
requires std::is_enum_v<E> std::string Dumped(E value) { return EnumName(value); }

// Joins the items with single spaces, so 3.5 and 2.1 become "3.5 2.1" and an empty list becomes an
// empty text. Overloads for built-in types such as float must stand above this template, because
// argument-dependent lookup does not find them later.
template <class T>
std::string Dumped(const List<T>& items) {
    std::string text;
    for (const T& item : items) text += (text.empty() ? "" : " ") + Dumped(item);
    return text;
}

std::string Dumped(Vector3 v) { return Dumped(List<float>{v.x, v.y, v.z}); }
// A curve without keys says "null", which sets it apart from an empty list.
std::string Dumped(const Curve& curve) { return curve.Keys().empty() ? "null" : Dumped(curve.Keys()); }
std::string Dumped(const SuspensionSpring& s) { return Dumped(List<float>{s.spring, s.damper, s.targetPosition}); }
std::string Dumped(const FrictionCurve& f) {
    return Dumped(List<float>{f.extremumSlip, f.extremumValue, f.asymptoteSlip, f.asymptoteValue}) + " x" + Dumped(f.stiffness);
}

// The entries whose keys begin alike.
struct DumpSection {
    // A reference to the caller's list, so sections can be passed by value and still append to the
    // same entries. The list must outlive them.
    CarPhysicsDump::Entries& entries;
    std::string prefix;

    template <class T>
    void Add(std::string_view name, const T& value) const {
        // The prefix "engine" and the name "peakRPM" make the key "engine.peakRPM".
        entries.emplace_back(prefix + "." + std::string(name), Dumped(value));
    }
};
// The key is the field's own name, so renaming a field changes the key. Compared with an older
// dump, it then shows up as one key gone and another new.
#define DUMP(section, owner, field) section.Add(#field, (owner).field)

template <class T>
List<Ref<T>> ByObjectName(const SceneObject& car) {
    List<Ref<T>> parts = car.GetAllInChildren<T>(true);
    // Sorting by name makes the order independent of the hierarchy. Parts with equal names keep
    // the order in which they were found, but they share their keys, and Parse keeps only the last
    // of them.
    std::ranges::stable_sort(parts, {}, [](const Ref<T>& part) { return part->object->name; });
    return parts;
}

// --- the parts ---

void DumpPreset(DumpSection to, const Torvex_CarController& car) {
    DUMP(to, car, ineffectiveBehavior);
    DUMP(to, car, useCustomBehavior);
    DUMP(to, car, customBehaviorIndex);
}

void DumpBody(DumpSection to, const RigidBody& body) {
    to.Add("mass", body.Mass());
    to.Add("linearDamping", body.LinearDamping());
    to.Add("angularDamping", body.AngularDamping());
    to.Add("centerOfMass", body.CenterOfMass());
    to.Add("inertiaTensor", body.InertiaTensor());
    to.Add("inertiaTensorRotation", body.InertiaTensorRotation().EulerAngles());
}

void DumpGeometry(DumpSection to, const CarCenterOfMass::Geometry& geometry) {
    // Height and front share stand in for the centre's y and z, which makes cars of different size
    // comparable; only x is given as it is.
    to.Add("heightAboveGround", geometry.HeightAboveGround());
    to.Add("frontShare", geometry.FrontShare());
    to.Add("wheelbase", geometry.Wheelbase());
    to.Add("groundY", geometry.GroundY);
    to.Add("trackCenterX", geometry.TrackCenterX);
    to.Add("x", geometry.CenterOfMass.x);
}

void DumpDifferential(DumpSection to, const Torvex_Differential& differential) {
    // The object's own switch, not whether its parents are active. That is what the drivetrain
    // sets, so it can be read on an inactive car too.
    to.Add("active", differential.object->IsActiveSelf());
    DUMP(to, differential, finalDriveRatio);
    DUMP(to, differential, differentialType);
}

void DumpEngine(DumpSection to, const Torvex_Engine& engine) {
    DUMP(to, engine, maximumTorqueAsNM);
    DUMP(to, engine, minEngineRPM);
    DUMP(to, engine, maxEngineRPM);
    DUMP(to, engine, peakRPM);
    DUMP(to, engine, autoCreateNMCurve);
    DUMP(to, engine, autoCalculateDifferentialRatio);
    DUMP(to, engine, maximumSpeed);
    DUMP(to, engine, engineAccelerationRate);
    DUMP(to, engine, engineDecelerationRate);
    DUMP(to, engine, engineCouplingToWheelsRate);
    DUMP(to, engine, engineInertia);
    DUMP(to, engine, engineFriction);
    DUMP(to, engine, engineRevLimiter);
    DUMP(to, engine, turboCharged);
    DUMP(to, engine, enableVVT);
    DUMP(to, engine, simulateEngineTemperature);
    DUMP(to, engine, enableKnockDetection);
    DUMP(to, engine, NMCurve);
}

void DumpGearbox(DumpSection to, const Torvex_Gearbox& gearbox) {
    DUMP(to, gearbox, transmissionType);
    DUMP(to, gearbox, gearRatios);
    DUMP(to, gearbox, shiftUpRPM);
    DUMP(to, gearbox, shiftDownRPM);
    DUMP(to, gearbox, shiftThreshold);
    DUMP(to, gearbox, shiftingTime);
}

void DumpClutch(DumpSection to, const Torvex_Clutch& clutch) {
    DUMP(to, clutch, clutchInertia);
    DUMP(to, clutch, pressClutchWhileShiftingGears);
    DUMP(to, clutch, engageRPM);
}

void DumpAerodynamics(DumpSection to, const Torvex_AeroDynamics& aero) {
    DUMP(to, aero, downForce);
    DUMP(to, aero, airResistance);
    DUMP(to, aero, wheelResistance);
    DUMP(to, aero, ignoreRigidbodyDragOnAccelerate);
    DUMP(to, aero, overrideInertiaTensor);
    DUMP(to, aero, inertiaTensorMode);
    DUMP(to, aero, inertiaTensorScale);
}

void DumpStability(DumpSection to, const Torvex_Stability& aids) {
    DUMP(to, aids, ABS);
    DUMP(to, aids, ESP);
    DUMP(to, aids, TCS);
    DUMP(to, aids, engageABSThreshold);
    DUMP(to, aids, engageTCSThreshold);
    DUMP(to, aids, preserveSpeedFactor);
    DUMP(to, aids, estimatedMu);
    DUMP(to, aids, steeringHelper);
    DUMP(to, aids, steerHelperStrength);
    DUMP(to, aids, tractionHelper);
    DUMP(to, aids, tractionHelperStrength);
    DUMP(to, aids, angularDragHelper);
    DUMP(to, aids, angularDragHelperStrength);
    DUMP(to, aids, driftAngleLimiter);
    // Packed into one entry, where only the position tells the values apart. Inserting one in the
    // middle shifts all that follow and makes older dumps differ.
    to.Add("drift",
           List<float>{aids.maxDriftAngle, aids.driftAngleCorrectionFactor, aids.driftYawTorqueMultiplier,
                       aids.driftForwardForceMultiplier, aids.driftSidewaysForceMultiplier, aids.driftMinSpeed,
                       aids.driftFullForceSpeed, aids.driftThrottleYawFactor, aids.driftRearSidewaysStiffnessMin,
                       aids.driftRearForwardStiffnessMin, aids.driftFrontSidewaysStiffnessMin, aids.driftFrictionResponseSpeed,
                       aids.driftFrictionRecoverySpeed, aids.driftMaxAngularVelocity, aids.driftCounterSteerRecoveryBoost,
                       aids.driftMomentumMaintenanceForce, aids.driftForceSmoothing});
}

void DumpInput(DumpSection to, const Torvex_Input& input) {
    DUMP(to, input, steeringCurve);
    DUMP(to, input, steeringLimiter);
    DUMP(to, input, counterSteering);
    DUMP(to, input, counterSteerFactor);
}

void DumpAxle(DumpSection to, const Torvex_Axle& axle) {
    DUMP(to, axle, isPower);
    DUMP(to, axle, isBrake);
    DUMP(to, axle, isSteer);
    DUMP(to, axle, maxBrakeTorque);
    DUMP(to, axle, brakeMultiplier);
    DUMP(to, axle, handbrakeMultiplier);
    DUMP(to, axle, antirollForce);
    DUMP(to, axle, steerSpeed);
    DUMP(to, axle, maxSteerAngle);
}

void DumpGround(DumpSection to, const GroundMaterialFrictions& ground) {
    DUMP(to, ground, damp);
    DUMP(to, ground, forwardStiffness);
    DUMP(to, ground, sidewaysStiffness);
    DUMP(to, ground, slip);
}

void DumpWheel(DumpSection to, Torvex_WheelCollider& wheel) {
    const WheelCollider& tyre = *wheel.WheelCollider();
    WheelHit hit;
    DUMP(to, tyre, radius);
    DUMP(to, tyre, mass);
    to.Add("sprungMass", tyre.SprungMass());
    // The hit is filled by the call in the condition, so its force is read only when the wheel
    // touches something; in the air the load is 0.
    to.Add("load", tyre.GetGroundHit(hit) ? hit.force : 0);
    DUMP(to, wheel, grip);
    DUMP(to, wheel, driftMode);
    DUMP(to, tyre, wheelDampingRate);
    DUMP(to, tyre, suspensionDistance);
    DUMP(to, tyre, suspensionSpring);
    to.Add("forward", tyre.forwardFriction);
    to.Add("sideways", tyre.sidewaysFriction);
}

#undef DUMP

}  // namespace

// The controller and the body must sit on the car itself, the other parts on it or below. Limiter,
// stability, input and ground materials may be absent; the rest are used without a check.
CarPhysicsDump::Entries CarPhysicsDump::Capture(const SceneObject& car) {
    Entries entries;
    // Each call makes a new section over the same local list, so the entries come out in the order
    // of the calls below.
    const auto section = [&](std::string prefix) { return DumpSection{entries, std::move(prefix)}; };
    const Torvex_CarController& controller = *car.Get<Torvex_CarController>();
    const TorvexDrivetrain& drivetrain = *car.GetInChildren<TorvexDrivetrain>(true);
    const Ref<Torvex_Limiter> limiter = car.GetInChildren<Torvex_Limiter>(true);

    section("time").Add("fixedDeltaTime", Time::PhysicsDelta());
    DumpPreset(section("preset"), controller);
    DumpBody(section("body"), *car.Get<RigidBody>());
    DumpGeometry(section("com"), CarCenterOfMass::Measure(car));
    section("drivetrain").Add("type", drivetrain.drivetrain);
    DumpDifferential(section("diff.front"), *drivetrain.frontDifferential);
    DumpDifferential(section("diff.rear"), *drivetrain.rearDifferential);
    DumpEngine(section("engine"), *car.GetInChildren<Torvex_Engine>(true));
    section("controller").Add("maximumSpeed", controller.maximumSpeed);
    DumpGearbox(section("gearbox"), *car.GetInChildren<Torvex_Gearbox>(true));
    DumpClutch(section("clutch"), *car.GetInChildren<Torvex_Clutch>(true));
    // The key is written with or without a limiter, so adding one shows up as a change from "yok"
    // to its speeds.
    section("limiter").Add("limitSpeedAtGear", limiter ? Dumped(limiter->limitSpeedAtGear) : "yok");
    DumpAerodynamics(section("aero"), *car.GetInChildren<Torvex_AeroDynamics>(true));
    // Without the part its keys are missing altogether, and Diff shows a dash on that side.
    if (const auto stability = car.GetInChildren<Torvex_Stability>(true)) DumpStability(section("stability"), *stability);
    if (const auto input = car.GetInChildren<Torvex_Input>(true)) DumpInput(section("input"), *input);
    for (const auto& axle : ByObjectName<Torvex_Axle>(car)) DumpAxle(section("axle." + axle->object->name), *axle);
    for (const auto& wheel : ByObjectName<Torvex_WheelCollider>(car)) DumpWheel(section("wheel." + wheel->object->name), *wheel);
    // Of the ground materials only the first is dumped, and only if the shared instance exists and
    // has one.
    if (const auto& grounds = Torvex_GroundMaterials::Instance(); grounds && !grounds->frictions.empty())
        DumpGround(section("ground.0"), *grounds->frictions[0]);
    return entries;
}

// Values are not escaped: one may contain "=", since Parse splits at the first, but a line break
// would cut it short.
std::string CarPhysicsDump::ToText(const Entries& entries) {
    std::string text;
    for (const auto& [key, value] : entries) text += key + "=" + value + "\n";
    return text;
}

CarPhysicsDump::Values CarPhysicsDump::Parse(std::string_view text) {
    Values values;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        // Drops the carriage returns that files with Windows line endings leave. If nothing else
        // is on the line, the search gives npos, adding 1 wraps to 0, and the whole line is
        // erased.
        line.erase(line.find_last_not_of('\r') + 1);
        const size_t equals = line.find('=');
        // Lines without "=" or with nothing before it are skipped. "a=b=c" gives the key "a" and
        // the value "b=c", and a repeated key keeps its last value.
        if (equals != 0 && equals != std::string::npos) values[line.substr(0, equals)] = line.substr(equals + 1);
    }
    return values;
}

List<std::string> CarPhysicsDump::Diff(const Values& before, const Values& after) {
    // Gathers the keys of both sides; a side that lacks the key stays without a value. The map
    // also sorts the lines by key.
    std::map<std::string, std::pair<std::optional<std::string>, std::optional<std::string>>> both;
    for (const auto& [key, value] : before) both[key].first = value;
    for (const auto& [key, value] : after) both[key].second = value;
    List<std::string> lines;
    // Texts are compared, not numbers, so a change lost in formatting does not appear. A missing
    // key differs from an empty value. A peakRPM going from 4000 to 4500 reads "engine.peakRPM:
    // 4000 → 4500".
    for (const auto& [key, sides] : both)
        if (sides.first != sides.second)
            lines.push_back(key + ": " + sides.first.value_or("—") + " → " + sides.second.value_or("—"));
    return lines;
}
