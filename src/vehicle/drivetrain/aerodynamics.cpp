/*
 * Each physics step pushes the car down and back according to its speed along its forward axis,
 * and may put it upright when it has come to rest on its side or roof. Start places the centre of
 * mass first and then settles the inertia tensor; later changes to the inertia fields take effect
 * only through RecomputeInertia. The rigid body holds the results, while the fields here remember
 * what it had of its own, such as its damping and its automatic tensor.
 */
#include "vehicle/drivetrain/aerodynamics.h"

#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "vehicle/core/bounds.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE_ENUM(InertiaTensorMode, Multiplier, AbsoluteOverride);
DESCRIBE(Torvex_AeroDynamics) {
    Order(-3);
    FIELD(com).MayBeEmpty();
    FIELD(downForce);
    FIELD(airResistance);
    FIELD(wheelResistance);
    FIELD(ignoreRigidbodyDragOnAccelerate);
    FIELD(dynamicCOM);
    FIELD(overrideInertiaTensor);
    FIELD(inertiaTensorMode);
    FIELD(inertiaTensorScale);
    FIELD(inertiaTensorAbsolute);
    FIELD(autoReset);
    FIELD(autoResetTime);
}

namespace {

constexpr float kLowCenter = -0.25f;   // m, for a car that nobody sees
constexpr float kCenterHeight = 0.3f;  // share of the car's height
constexpr float kDownForce = 0.15f, kAirResistance = 0.025f, kWheelResistance = 20;
constexpr float kLeastScale = 0.05f;  // of the automatic inertia
constexpr float kResetSpeed = 8;      // km/h; a faster car is left alone
constexpr float kResetHeight = 3;     // m

bool IsZero(Vector3 v) { return v.LengthSquared() < 1e-10f; }

}  // namespace

bool Torvex_AeroDynamics::JoinCar(Torvex_CarController& car) {
    car.AeroDynamics() = this;
    return true;
}

// --- centre of mass ---

const Ref<Transform>& Torvex_AeroDynamics::COM() {
    // The point must be stored before RecalculateCOM runs, because that calls COM() again and
    // would otherwise go on creating points without end.
    if (!com) com = transform->Find("COM");
    if (!com) {
        com = SceneObject::Make("COM", transform)->transform;
        RecalculateCOM();
    }
    return com;
}

void Torvex_AeroDynamics::RecalculateCOM() {
    const Ref<Torvex_CarController> car = GetInParents<Torvex_CarController>(true);
    const std::optional<Bounds> bounds = car ? Torvex_GetBounds::GetBounds(*car->transform) : std::nullopt;
    float height = kLowCenter;
    // Bottom of the bounds plus 30% of their full height. With a local centre at 0.7 and a half
    // height of 0.7, the bottom is at 0 and the point lands at 0.42.
    if (bounds) height = transform->ToLocal(bounds->center).y - bounds->extents.y + kCenterHeight * 2 * bounds->extents.y;
    COM()->SetLocalPosition({0, height, 0});
}

void Torvex_AeroDynamics::ApplyCenterOfMass(RigidBody& body) { body.SetCenterOfMass(transform->ToLocal(COM()->Position())); }

// Takes effect at once, even with dynamicCOM off. The inertia tensor isn't recomputed here.
void Torvex_AeroDynamics::SetCOMOffset(Vector3 offset) {
    COM()->SetLocalPosition(offset);
    if (CarController() && CarController()->Rigid()) ApplyCenterOfMass(*CarController()->Rigid());
}

// --- inertia ---

Vector3 Torvex_AeroDynamics::ClampInertia(Vector3 tensor) { return Max(tensor, Vector3::One() * MinInertiaComponent); }

void Torvex_AeroDynamics::RecomputeInertia() {
    if (!CarController() || !CarController()->Rigid()) return;
    RigidBody& body = *CarController()->Rigid();
    // A tensor set earlier has to be dropped before the automatic one is read; otherwise a second
    // call with a scale of 2 would start from the doubled values and end at four times the
    // automatic ones.
    if (overrideInertiaTensor || !body.HasAutomaticInertia()) body.ResetInertiaTensor();
    lastAutoInertiaTensor = body.InertiaTensor();
    if (overrideInertiaTensor) {
        // All zeros count as not filled in: the absolute tensor then falls back to the automatic
        // one, and the scale to one.
        Vector3 target = IsZero(inertiaTensorAbsolute) ? lastAutoInertiaTensor : inertiaTensorAbsolute;
        if (inertiaTensorMode == InertiaTensorMode::Multiplier) {
            const Vector3 scale = IsZero(inertiaTensorScale) ? Vector3::One() : inertiaTensorScale;
            // The floor works by axis: a scale of (2, 0, 1) is used as (2, 0.05, 1), so no axis
            // loses its inertia.
            target = lastAutoInertiaTensor * Max(scale, Vector3::One() * kLeastScale);
        }
        body.SetInertiaTensor(ClampInertia(target));
    }
    lastAppliedInertiaTensor = body.InertiaTensor();
}

// --- at work ---

void Torvex_AeroDynamics::Start() {
    if (CarController() && CarController()->Rigid()) ApplyCenterOfMass(*CarController()->Rigid());
    RecomputeInertia();
}

void Torvex_AeroDynamics::FixedUpdate() {
    if (!CarController() || !CarController()->Rigid()) return;
    Torvex_CarController& car = *CarController();
    RigidBody& body = *car.Rigid();
    if (dynamicCOM) ApplyCenterOfMass(body);
    // Must be read before the next line changes the damping, and only once, or the reduced value
    // would be taken for the body's own.
    if (defaultDrag < 0) defaultDrag = body.LinearDamping();
    if (ignoreRigidbodyDragOnAccelerate) body.SetLinearDamping(defaultDrag * (1 - car.throttleInput_V));

    const Vector3 velocity = body.Velocity();
    const float forward = Dot(velocity, transform->Forward());
    const bool grounded = car.IsGrounded();
    if (const List<Ref<Torvex_WheelCollider>>& wheels = car.AllWheelColliders(); grounded && !wheels.empty()) {
        // Grows with the square of the speed and is shared among the wheels. At 30 m/s with
        // downForce 10 it is 900 * 10 * 0.15 = 1350 N, or 337.5 N at each of four wheels.
        const Vector3 force = transform->Up() * -(forward * forward * downForce * kDownForce / static_cast<float>(wheels.size()));
        for (const Ref<Torvex_WheelCollider>& wheel : wheels)
            if (wheel) body.AddForceAtPosition(force, wheel->transform->Position());
    }
    // Below 0.1 m/s there is hardly a direction to normalize. The force opposes the whole motion,
    // sideways included, but its strength comes from the forward speed alone.
    if (velocity.LengthSquared() > 0.01f)
        body.AddForceAtPosition(velocity.Normalized() * -(forward * forward * airResistance * kAirResistance), COM()->Position());
    // A constant force, 200 N by default, whose sign follows the motion. Without the threshold it
    // would push a standing car back and forth.
    if (grounded && std::abs(forward) > 0.1f)
        body.AddRelativeForce(Vector3::Forward() * (-wheelResistance * kWheelResistance * Sign(forward)));
    if (autoReset) CheckUpsideDown();
}

void Torvex_AeroDynamics::CheckUpsideDown() {
    if (!CarController() || !CarController()->Rigid()) return;
    Torvex_CarController& car = *CarController();
    if (car.absoluteSpeed() >= kResetSpeed || car.Rigid()->IsKinematic()) return;
    const Vector3 angles = car.transform->Rotation().EulerAngles();
    // Roll runs from 0 to 360, so 350 is a lean of 10 degrees to the other side. Only a roll
    // strictly between 60 and 300 counts as lying down.
    if (angles.z <= 60 || angles.z >= 300) return;
    autoResetTimer += Time::Delta();
    if (autoResetTimer <= autoResetTime) return;
    // Keeps the heading, levels pitch and roll, and lifts the car so that it drops onto its wheels
    // instead of turning inside the ground.
    car.transform->SetPose(car.transform->Position() + Vector3::Up() * kResetHeight, Quaternion::Euler(0, angles.y, 0));
    autoResetTimer = 0;
}
