/*
 * Hitches a trailer to a car through a joint and keeps its wheels, lights and angle in step with
 * that car. A touch between attachers leads to AttachTrailer, which like DetachTrailer goes
 * through HitchTo, where the car, the joint and the timer change together. Update then lines up
 * the wheel models and steers by their slip, while FixedUpdate passes on the throttle and limits
 * the angle. Start must have stored the joint's restrictions before the first hitching, since each
 * attachment puts them back.
 */
#include "vehicle/extras/trailer.h"

#include "engine/physics/wheel_collider.h"
#include "engine/time/clock.h"
#include "vehicle/core/addon.h"
#include "vehicle/core/bounds.h"
#include "vehicle/core/mean.h"
#include "vehicle/damage_fx/lights/lights.h"

DESCRIBE(Torvex_TrailerController::TrailerWheel) {
    FIELD(wheelCollider);
    FIELD(wheelModel);
    FIELD(steering);
    FIELD(maxSteerAngle);
}
DESCRIBE(Torvex_TrailerController) {
    FIELD(trailerWheels);
    FIELD(COM);
    FIELD(legs).MayBeEmpty();
    FIELD(attacher);
    FIELD(trailerConnectionPoint).MayBeEmpty();
    FIELD(maxAngle);
    FIELD(manualSetCameraDistanceAndHeight);
    FIELD(TPSDistance);
    FIELD(TPSHeight);
}
DESCRIBE(Torvex_TrailerAttacher) {}

namespace {

using Trailer = Torvex_TrailerController;

// True within 0.01 mm of zero. It serves as the sign that a position has not been set yet, so a
// place that really is the origin counts as unset.
bool IsOrigin(Vector3 place) { return place.LengthSquared() < 1e-10f; }

void TellTowingCar(const Ref<Torvex_CarController>& car, Trailer* towed) {
    if (car && car->OtherAddonsManager() && car->OtherAddonsManager()->TrailAttacher())
        car->OtherAddonsManager()->TrailAttacher()->attachedTrailer = towed;
}

}  // namespace

void Trailer::TrailerWheel::Torque(float newtonMetres) const {
    if (wheelCollider) wheelCollider->motorTorque = newtonMetres;
}
void Trailer::TrailerWheel::Brake(float newtonMetres) const {
    if (wheelCollider) wheelCollider->brakeTorque = newtonMetres;
}
// The angle adds up over the calls and is held within maxSteerAngle. The wheel also shifts: at 10
// degrees, one with a negative x moves by -0.1 m in x and 0.15 m in z. The shift starts from the
// remembered rest position each time, so it does not build up. The collider must exist, which
// AlignWheels checks.
void Trailer::TrailerWheel::Steer(float byDegrees) {
    if (IsOrigin(localPosition)) localPosition = wheelCollider->transform->LocalPosition();
    wheelCollider->steerAngle = Clamp(wheelCollider->steerAngle + byDegrees, -maxSteerAngle, maxSteerAngle);
    const Vector3 swing{-0.01f, 0, localPosition.x < 0 ? 0.015f : -0.015f};  // m for each degree
    wheelCollider->transform->SetLocalPosition(localPosition + swing * wheelCollider->steerAngle);
}

void Trailer::JointRestrictions::Get(const ConfigurableJoint& joint) {
    *this = {joint.xMotion, joint.yMotion, joint.zMotion, joint.angularXMotion, joint.angularYMotion, joint.angularZMotion};
}
void Trailer::JointRestrictions::Set(ConfigurableJoint& joint) const {
    std::tie(joint.xMotion, joint.yMotion, joint.zMotion) = std::tie(motionX, motionY, motionZ);
    std::tie(joint.angularXMotion, joint.angularYMotion, joint.angularZMotion) =
        std::tie(angularMotionX, angularMotionY, angularMotionZ);
}
// The trailer may turn freely about X and Z; the motions not named here take the defaults of the
// struct.
void Trailer::JointRestrictions::Reset(ConfigurableJoint& joint) {
    JointRestrictions{.angularMotionX = JointMotion::Free, .angularMotionZ = JointMotion::Free}.Set(joint);
}

const Ref<Transform>& Trailer::TrailerConnectionPoint() {
    if (!trailerConnectionPoint)
        trailerConnectionPoint = SceneObject::Make("Torvex_TrailerConnectionPoint", transform)->transform;
    // A point still at the trailer's origin is taken as unplaced and moved to the attacher; one
    // placed by hand stays.
    if (attacher && IsOrigin(trailerConnectionPoint->LocalPosition()))
        trailerConnectionPoint->SetPosition(attacher->transform->Position());
    return trailerConnectionPoint;
}

// The bounds are measured at the first call only. The marker is a child of the trailer, so it
// follows it from then on.
Vector3 Trailer::CenterPosition() {
    if (!centerPosition) {
        centerPosition = SceneObject::Make("_CenterPosition", transform)->transform;
        centerPosition->SetPosition(Torvex_GetBounds::GetBoundsCenter(*transform));
    }
    return centerPosition->Position();
}

void Trailer::GetAllLights() { allLights = GetAllInChildren<Torvex_Light>(true); }

void Trailer::Start() {
    // This has to precede DetachTrailer, which frees the joint; otherwise the freed motions would
    // be stored and put back at each hitching.
    jointRestrictions.Get(*Joint());
    DetachTrailer();
    GetAllLights();
}

void Trailer::AttachTrailer(const Ref<Torvex_CarController>& car) {
    // The timer refuses a car for a second after each change, so attachers that still touch do not
    // hitch again at once. It also covers the time until FixedUpdate has renewed attached.
    if (attached || timer > 0) return;
    HitchTo(car);
    // HitchTo sets the anchor to zero, so its z can only be filled in afterwards.
    Joint()->connectedAnchor.z = car->transform->ToLocal(TrailerConnectionPoint()->Position()).z;
    jointRestrictions.Set(*Joint());
    Rigid()->SetKinematic(false);
}

void Trailer::DetachTrailer() {
    HitchTo({});
    JointRestrictions::Reset(*Joint());
}

void Trailer::HitchTo(const Ref<Torvex_CarController>& car) {
    // The old car is told first. If both are the same car, the second call has the last word and
    // it keeps its trailer.
    TellTowingCar(std::exchange(carController, car), nullptr);
    TellTowingCar(car, this);
    timer = 1;
    ConfigurableJoint& joint = *Joint();
    joint.connectedBody = car ? car->Rigid() : Ref<RigidBody>();
    joint.autoConfigureConnectedAnchor = false;
    joint.connectedAnchor = {};
    if (legs) legs->SetActive(!car);
}

void Trailer::Update() {
    // Below 0.1 m/s and 0.1 rad/s, compared as squares, the trailer counts as resting and its
    // wheels are left as they are.
    isSleeping = Rigid()->Velocity().LengthSquared() < 0.01f && Rigid()->AngularVelocity().LengthSquared() < 0.01f;
    timer = Clamp01(timer - Time::Delta());
    if (!isSleeping) AlignWheels();
    for (const Ref<Torvex_Light>& light : allLights)
        if (light) light->SetCarController(carController);
}

// The first loop gathers the slip of the steering wheels, and the second turns them all by its
// mean, so they steer alike. Rolling backwards reverses the sign of the slip.
void Trailer::AlignWheels() {
    const float direction = Dot(Rigid()->Velocity(), transform->Forward()) > 0 ? 1 : -1;
    Mean slip;
    for (const TrailerWheel& wheel : trailerWheels) {
        if (!wheel.wheelCollider || !wheel.wheelModel) continue;
        Vector3 position;
        Quaternion rotation;
        wheel.wheelCollider->GetWorldPose(position, rotation);
        wheel.wheelModel->SetPose(position, rotation);
        if (!wheel.steering) continue;
        WheelHit hit;
        wheel.wheelCollider->GetGroundHit(hit);
        slip.Add(hit.sidewaysSlip * direction);
    }
    for (TrailerWheel& wheel : trailerWheels)
        if (wheel.steering && wheel.wheelCollider) wheel.Steer(slip.Get());
}

void Trailer::FixedUpdate() {
    constexpr float kParkingBrake = 5000;  // N·m
    // The joint is asked anew at each step, so a body that was removed from it elsewhere is
    // noticed too.
    attached = static_cast<bool>(Joint()->connectedBody);
    // The centre of mass is written only when it differs, not at each step.
    if (attached && COM)
        if (const Vector3 center = transform->ToLocal(COM->Position()); !IsOrigin(center - Rigid()->CenterOfMass()))
            Rigid()->SetCenterOfMass(center);
    if (!carController) return;
    for (const TrailerWheel& wheel : trailerWheels) {
        wheel.Torque(attached ? carController->throttleInput_V : 0);
        wheel.Brake(attached ? 0 : kParkingBrake);
    }
    LimitAngle();
}

// The angle is that of the trailer's nose as seen from the car: 0 in line, positive to the right.
// With a maxAngle of 80, an angle of 90 gives an excess of 10 and a turning acceleration of -50
// about Y, back towards the line. As an acceleration it does not depend on the trailer's mass.
void Trailer::LimitAngle() {
    const Vector3 heading = carController->transform->DirectionToLocal(transform->Forward());
    const float angle = std::atan2(heading.x, heading.z) * kToDegrees, excess = std::abs(angle) - maxAngle;
    if (excess <= 0) return;
    Rigid()->AddRelativeTorque({0, std::copysign(5 * excess, -angle), 0}, ForceMode::Acceleration);
    // Taking 5% of the spin at each step keeps the push from swinging the trailer to the other
    // side.
    Rigid()->SetAngularVelocity(Rigid()->AngularVelocity() * 0.95f);
}

bool Torvex_TrailerAttacher::JoinCar(Torvex_CarController& car) {
    return JoinAddons(car, &Torvex_OtherAddons::TrailAttacher, this);
}

void Torvex_TrailerAttacher::OnTriggerEnter(Collider& other) {
    const Ref<Torvex_TrailerAttacher> touched = other.Get<Torvex_TrailerAttacher>();
    // Only an attacher that belongs to a trailer counts; touching that of another car does
    // nothing.
    if (!touched || !touched->Trailer()) return;
    // A trailer that refuses the car is not the car's: it may be hitched to another.
    if (CarController()) touched->Trailer()->AttachTrailer(CarController());
    else attachedTrailer = touched->Trailer();
}
