/*
 * Keeps one Bullet body in step with one object's transform and lets the game steer it. BodyCore
 * has two poses: `now`, the object's place, and `frame`, the centre of mass and inertia axes
 * within the object; Bullet is told `now * frame`. A change counter on the transform, compared
 * with `seenChanges`, shows whether someone else has moved the object. Shape and mass are rebuilt
 * late: `partsChanged` marks them stale, and Formed brings them up to date for the methods that
 * need the centre or the inertia.
 */
#include "engine/physics/rigid_body.h"

#include "engine/core/scratch.h"
#include "engine/physics/detail/joint_core.h"
#include "engine/physics/detail/world.h"
#include "engine/time/clock.h"

DESCRIBE_ENUM(Interpolation, None, Interpolate, Extrapolate);
DESCRIBE_ENUM(CollisionDetection, Discrete, Continuous, ContinuousDynamic, ContinuousSpeculative);
DESCRIBE(RigidBody) {
    Property("mass", &RigidBody::Mass, &RigidBody::SetMass);
    Property("centerOfMass", &RigidBody::AuthoredCenter, &RigidBody::SetAuthoredCenter);
    Property("inertiaTensor", &RigidBody::AuthoredInertia, &RigidBody::SetAuthoredInertia);
    Property("linearDamping", &RigidBody::LinearDamping, &RigidBody::SetLinearDamping);
    Property("angularDamping", &RigidBody::AngularDamping, &RigidBody::SetAngularDamping);
    Property("usesGravity", &RigidBody::UsesGravity, &RigidBody::SetUsesGravity);
    Property("isKinematic", &RigidBody::IsKinematic, &RigidBody::SetKinematic);
    Property("constraints", &RigidBody::Constraints, &RigidBody::SetConstraints);
    Property("interpolation", &RigidBody::GetInterpolation, &RigidBody::SetInterpolation);
    Property("collisionDetection", &RigidBody::GetCollisionDetection, &RigidBody::SetCollisionDetection);
    Property("detectsCollisions", &RigidBody::DetectsCollisions, &RigidBody::SetDetectsCollisions);
    Property("maximumAngularSpeed", &RigidBody::MaximumAngularSpeed, &RigidBody::SetMaximumAngularSpeed);
    Property("maximumDepenetrationSpeed", &RigidBody::MaximumDepenetrationSpeed, &RigidBody::SetMaximumDepenetrationSpeed);
    FIELD(excludedLayers);
}

namespace {
Pose PoseOf(const Transform& transform) { return {transform.Position(), transform.Rotation()}; }
bool IsSound(Vector3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }
}  // namespace

// --- the library's side ---

BodyCore::BodyCore(RigidBody& owner)
    : owner(owner), body(btRigidBody::btRigidBodyConstructionInfo(1, nullptr, &shape, btVector3(1, 1, 1))) {
    body.setUserPointer(this);
    body.setUserIndex(1);
    body.setCollisionFlags(btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
    body.setSleepingThresholds(0.02f, 0.02f);
}

// Compares counters and not poses: the transform may show an in-between pose that differs from
// `now` though nobody moved the object.
void BodyCore::FollowTransform() {
    if (owner.transform->Changes() != seenChanges) Place(PoseOf(*owner.transform));
}

// A jump, not a motion: `before` becomes `now` and both of Bullet's transforms agree, so nothing
// is blended from the old place. Velocities stay as they are.
void BodyCore::Place(const Pose& pose) {
    now = before = pose;
    seenChanges = owner.transform->Changes();
    shown = false;
    btTransform place = ToBullet(pose * frame);
    body.setWorldTransform(place);
    body.setInterpolationWorldTransform(place);
    if (body.getBroadphaseHandle()) PhysicsWorld::Get().world.updateSingleAabb(&body);
    Wake();
}

// The counter is read after the write, so that FollowTransform does not take it for a move by the
// game. Otherwise a shown in-between pose would become the body's true place.
void BodyCore::ShowTransform(const Pose& pose) {
    owner.transform->SetPose(pose.position, pose.rotation);
    seenChanges = owner.transform->Changes();
}

// The automatic values are computed even while others are set by hand, so that ResetInertiaTensor
// can go back to them by PlaceFrame alone.
void BodyCore::Rebuild() {
    partsChanged = false;
    while (shape.getNumChildShapes()) shape.removeChildShapeByIndex(shape.getNumChildShapes() - 1);
    float volume = 0;
    for (const Collider* part : parts) volume += ColliderShape::Of(*part).volume;

    // Mass spreads over the colliders by their volumes.
    btCompoundShape whole(false);
    // 10 kg on volumes of 1 and 3 become 2.5 and 7.5 kg. Where no part has a volume the mass is
    // split evenly, which also avoids a division by zero.
    Scratch<btScalar> masses;
    for (const Collider* part : parts) {
        const ColliderShape& one = ColliderShape::Of(*part);
        whole.addChildShape(ToBullet(one.inBody), one.shape.get());
        masses.push_back(volume > 0 ? mass * one.volume / volume : mass / static_cast<float>(parts.size()));
    }
    if (parts.empty()) {
        automatic = {Vector3::Zero(), Quaternion()};
        automaticTensor = Vector3::One() * (mass * 0.1f);
    } else {
        btTransform principal = btTransform::getIdentity();
        btVector3 tensor(1, 1, 1);
        whole.calculatePrincipalAxisTransform(masses.data(), principal, tensor);
        automatic = FromBullet(principal);
        automaticTensor = FromBullet(tensor);
    }
    PlaceFrame();
}

// Bullet takes a body's origin for its centre of mass and its axes for the principal ones. So the
// body is shifted by `frame` and the parts by its inverse, and the colliders stay where they are
// in the world: a centre at (0, -0.5, 0) puts the body 0.5 lower and the parts 0.5 higher within
// it.
void BodyCore::PlaceFrame() {
    frame = {automaticCenter ? automatic.position : center, automaticInertia ? automatic.rotation : inertiaRotation};
    while (shape.getNumChildShapes()) shape.removeChildShapeByIndex(shape.getNumChildShapes() - 1);
    for (const Collider* part : parts)
        shape.addChildShape(ToBullet(frame.Inverse() * ColliderShape::Of(*part).inBody), ColliderShape::Of(*part).shape.get());
    btTransform place = ToBullet(now * frame);
    body.setWorldTransform(place);
    body.setInterpolationWorldTransform(place);
    ApplyMass();
    if (body.getBroadphaseHandle()) {
        PhysicsWorld& world = PhysicsWorld::Get();
        world.world.updateSingleAabb(&body);
        // Cached contact points are stored relative to the body's origin, which has just moved, so
        // they have to be found anew.
        world.broadphase.getOverlappingPairCache()->cleanProxyFromPairs(body.getBroadphaseHandle(), &world.dispatcher);
    }
    Wake();
}

// Bullet writes an immovable body as mass 0 and marks it static, so the flags are put right after
// setMassProps. The lower bound matters because Bullet reads a moment of zero as an axis that
// cannot be turned. Gravity follows the mass, as Bullet keeps it as a force.
void BodyCore::ApplyMass() {
    Vector3 tensor = Max(automaticInertia ? automaticTensor : inertia, Vector3::One() * 1e-6f);
    body.setMassProps(kinematic ? 0 : mass, ToBullet(kinematic ? Vector3() : tensor));
    body.updateInertiaTensor();
    int flags = body.getCollisionFlags() & ~(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_KINEMATIC_OBJECT);
    body.setCollisionFlags(flags | (kinematic ? btCollisionObject::CF_KINEMATIC_OBJECT : 0));
    body.setGravity(gravity && !kinematic ? ToBullet(Physics::Gravity()) : btVector3(0, 0, 0));
}

// The bits become factors of 0 or 1 for each axis: constraints of 16, which is bit 4, give the
// angular factor (0, 1, 1). Bit 0 is not read.
void BodyCore::ApplyKind() {
    ApplyMass();
    auto free = [&](int bit) { return constraints & (1u << bit) ? 0.f : 1.f; };
    body.setLinearFactor({free(1), free(2), free(3)});
    body.setAngularFactor(btVector3(free(4), free(5), free(6)));
    if (kinematic) {
        body.setLinearVelocity({0, 0, 0});
        body.setAngularVelocity({0, 0, 0});
        body.clearForces();
    }
    // It has to be forced, since setActivationState does not lead out of DISABLE_DEACTIVATION. A
    // dynamic body is woken here by a change of constraints too.
    body.forceActivationState(kinematic ? DISABLE_DEACTIVATION : ACTIVE_TAG);
}

// Gives a kinematic body the velocity that brings it to its target in `seconds`, so that contacts
// feel the motion: 0.1 m in 0.02 s is 5 m/s. Targets hold for one step; without a new one the
// target is `now` and the velocity zero.
void BodyCore::AimAtTarget(float seconds) {
    target = {targetPosition.value_or(now.position), targetRotation.value_or(now.rotation)};
    targetPosition.reset();
    targetRotation.reset();
    btVector3 velocity(0, 0, 0), turning(0, 0, 0);
    if (target != now) btTransformUtil::calculateVelocity(ToBullet(now * frame), ToBullet(target * frame), seconds, velocity, turning);
    body.setLinearVelocity(velocity);
    body.setAngularVelocity(turning);
}

// `share` counts from `now`, which is not changed here, so 0.5 is half of the whole way. From 1 on
// the target itself is used, free of the blend's rounding.
void BodyCore::MoveTowardsTarget(float share) {
    if (target == now) return;
    const Pose pose = share < 1 ? Pose{Lerp(now.position, target.position, share), Slerp(now.rotation, target.rotation, share)} : target;
    body.setWorldTransform(ToBullet(pose * frame));
    body.setInterpolationWorldTransform(body.getWorldTransform());
}

// --- what the game sees ---

RigidBody::RigidBody() : core(std::make_unique<BodyCore>(*this)) {}
RigidBody::~RigidBody() = default;

void RigidBody::OnEnable() { PhysicsWorld::Get().Add(*this); }
void RigidBody::OnDisable() {
    if (PhysicsWorld* world = PhysicsWorld::Existing()) world->Remove(*this);
}

// The mass and the centre follow from the colliders, also from those that are new.
BodyCore& RigidBody::Formed() const {
    // The order matters: waiting colliders are formed first, then a move of the transform is taken
    // over, and Rebuild works with both.
    if (core->inWorld) {
        PhysicsWorld::Get().FormWaiting();
        core->FollowTransform();
    }
    if (core->partsChanged) core->Rebuild();
    return *core;
}

float RigidBody::Mass() const { return core->mass; }
// Moments grow in proportion to the mass, so the automatic tensor is scaled and not rebuilt: from
// 2 to 6 kg it triples. One set by hand stays. The negated test turns NaN away too.
void RigidBody::SetMass(float mass) {
    if (!(mass > 0) || !std::isfinite(mass)) return;  // no body is without mass
    core->automaticTensor = core->automaticTensor * (mass / core->mass);
    core->mass = mass;
    core->ApplyMass();
}

Vector3 RigidBody::CenterOfMass() const { return Formed().frame.position; }
// The same centre again is left alone, since PlaceFrame drops contacts and wakes the body. The new
// one is stored before Formed, so that a pending Rebuild already uses it.
void RigidBody::SetCenterOfMass(Vector3 center) {
    if (!IsSound(center) || (!core->automaticCenter && core->center == center)) return;
    core->center = center;
    core->automaticCenter = false;
    Formed().PlaceFrame();
}
Vector3 RigidBody::WorldCenterOfMass() const {
    BodyCore& formed = Formed();
    return formed.inWorld ? formed.now * formed.frame.position : PoseOf(*transform) * formed.frame.position;
}
Vector3 RigidBody::InertiaTensor() const { return Formed().automaticInertia ? core->automaticTensor : core->inertia; }
// The first tensor set by hand takes over the automatic axes. `frame` stays as it was, and
// ApplyMass is enough.
void RigidBody::SetInertiaTensor(Vector3 tensor) {
    if (!IsSound(tensor)) return;
    BodyCore& formed = Formed();
    if (std::exchange(formed.automaticInertia, false)) formed.inertiaRotation = formed.automatic.rotation;
    formed.inertia = tensor;
    formed.ApplyMass();
}
Quaternion RigidBody::InertiaTensorRotation() const { return Formed().frame.rotation; }
// Here the automatic moments are kept and their axes turn, and `frame` with them, so the shape
// must be placed anew.
void RigidBody::SetInertiaTensorRotation(Quaternion rotation) {
    BodyCore& formed = Formed();
    if (std::exchange(formed.automaticInertia, false)) formed.inertia = formed.automaticTensor;
    formed.inertiaRotation = rotation.Normalized();
    formed.PlaceFrame();
}
void RigidBody::ResetInertiaTensor() {
    BodyCore& formed = Formed();
    if (!std::exchange(formed.automaticInertia, true)) formed.PlaceFrame();
}
bool RigidBody::HasAutomaticInertia() const { return core->automaticInertia; }

std::optional<Vector3> RigidBody::AuthoredCenter() const {
    return core->automaticCenter ? std::nullopt : std::optional(core->center);
}
void RigidBody::SetAuthoredCenter(std::optional<Vector3> center) {
    core->automaticCenter = !center;
    core->center = center.value_or(Vector3());
    core->partsChanged = true;
}
std::optional<Vector3> RigidBody::AuthoredInertia() const {
    return core->automaticInertia ? std::nullopt : std::optional(core->inertia);
}
void RigidBody::SetAuthoredInertia(std::optional<Vector3> tensor) {
    core->automaticInertia = !tensor;
    core->inertia = tensor.value_or(Vector3::One());
    core->partsChanged = true;
}

float RigidBody::LinearDamping() const { return core->linearDamping; }
void RigidBody::SetLinearDamping(float damping) { core->linearDamping = std::max(0.f, damping); }
float RigidBody::AngularDamping() const { return core->angularDamping; }
void RigidBody::SetAngularDamping(float damping) { core->angularDamping = std::max(0.f, damping); }
bool RigidBody::UsesGravity() const { return core->gravity; }
void RigidBody::SetUsesGravity(bool on) {
    core->gravity = on;
    core->ApplyMass();
    core->Wake();
}
bool RigidBody::IsKinematic() const { return core->kinematic; }
// Pending targets are dropped. ApplyKind stops a body that becomes kinematic; for one that becomes
// dynamic nothing here resets the velocity of its last kinematic move.
void RigidBody::SetKinematic(bool on) {
    if (core->kinematic == on) return;
    core->kinematic = on;
    core->targetPosition.reset();
    core->targetRotation.reset();
    core->ApplyKind();
    if (core->inWorld) PhysicsWorld::Get().Refilter(*this);
}
uint32_t RigidBody::Constraints() const { return core->constraints; }
void RigidBody::SetConstraints(uint32_t bits) {
    core->constraints = bits;
    core->ApplyKind();
}
void RigidBody::SetFrozen(bool positionX, bool positionY, bool positionZ, bool rotationX, bool rotationY, bool rotationZ) {
    SetConstraints(positionX << 1 | positionY << 2 | positionZ << 3 | rotationX << 4 | rotationY << 5 | rotationZ << 6);
}
Interpolation RigidBody::GetInterpolation() const { return core->interpolation; }
void RigidBody::SetInterpolation(Interpolation mode) {
    core->interpolation = mode;
    if (mode == Interpolation::None && std::exchange(core->shown, false)) core->ShowTransform(core->now);
}
CollisionDetection RigidBody::GetCollisionDetection() const { return core->detection; }
void RigidBody::SetCollisionDetection(CollisionDetection mode) { core->detection = mode; }
bool RigidBody::DetectsCollisions() const { return core->detects; }
void RigidBody::SetDetectsCollisions(bool on) {
    if (core->detects == on) return;
    core->detects = on;
    if (core->inWorld) PhysicsWorld::Get().Refilter(*this);
}
float RigidBody::MaximumAngularSpeed() const { return core->maximumAngularSpeed; }
void RigidBody::SetMaximumAngularSpeed(float speed) { core->maximumAngularSpeed = std::max(0.f, speed); }
float RigidBody::MaximumDepenetrationSpeed() const { return core->maximumDepenetrationSpeed; }
void RigidBody::SetMaximumDepenetrationSpeed(float speed) { core->maximumDepenetrationSpeed = std::max(0.f, speed); }

Vector3 RigidBody::Velocity() const { return FromBullet(core->body.getLinearVelocity()); }
void RigidBody::SetVelocity(Vector3 velocity) {
    if (core->kinematic || !IsSound(velocity)) return;
    core->body.setLinearVelocity(ToBullet(velocity));
    core->Wake();
}
Vector3 RigidBody::AngularVelocity() const { return FromBullet(core->body.getAngularVelocity()); }
void RigidBody::SetAngularVelocity(Vector3 velocity) {
    if (core->kinematic || !IsSound(velocity)) return;
    core->body.setAngularVelocity(ToBullet(ClampLength(velocity, core->maximumAngularSpeed)));
    core->Wake();
}
// Velocity is that of the centre of mass, so the arm starts there: turning by (0, 2, 0) adds (0,
// 0, -2) at an arm of (1, 0, 0).
Vector3 RigidBody::PointVelocity(Vector3 point) const {
    return Velocity() + Cross(AngularVelocity(), point - WorldCenterOfMass());
}

// Zero returns before the wake, so that adding an empty force in each step lets the body sleep.
// Forces gather until the step, impulses change the velocity at once. The modes that disregard
// mass are multiplied by it: 3 m/s² on 2 kg is 6 N.
void RigidBody::AddForce(Vector3 force, ForceMode mode) {
    if (core->kinematic || !IsSound(force) || force == Vector3::Zero()) return;
    core->Wake();
    switch (mode) {
        case ForceMode::Force: return core->body.applyCentralForce(ToBullet(force));
        case ForceMode::Acceleration: return core->body.applyCentralForce(ToBullet(force * core->mass));
        case ForceMode::Impulse: return core->body.applyCentralImpulse(ToBullet(force));
        case ForceMode::VelocityChange: return core->body.applyCentralImpulse(ToBullet(force * core->mass));
    }
}
void RigidBody::AddRelativeForce(Vector3 force, ForceMode mode) { AddForce(Rotation() * force, mode); }

// The mass is multiplied in here and the mode reduced to Force or Impulse, because AddTorque
// weighs an Acceleration by the inertia and not by the mass. A VelocityChange of 3 m/s on 2 kg at
// an arm of 0.5 m turns it with 3 N·m·s. A push through the centre gives no torque.
void RigidBody::AddForceAtPosition(Vector3 force, Vector3 point, ForceMode mode) {
    AddForce(force, mode);
    bool byMass = mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange;
    bool atOnce = mode == ForceMode::Impulse || mode == ForceMode::VelocityChange;
    AddTorque(Cross(point - WorldCenterOfMass(), byMass ? force * core->mass : force),
              atOnce ? ForceMode::Impulse : ForceMode::Force);
}

void RigidBody::AddTorque(Vector3 torque, ForceMode mode) {
    if (core->kinematic || !IsSound(torque) || torque == Vector3::Zero()) return;
    core->Wake();
    btRigidBody& body = core->body;
    switch (mode) {
        case ForceMode::Force: return body.applyTorque(ToBullet(torque));
        case ForceMode::Impulse: return body.applyTorqueImpulse(ToBullet(torque));
        case ForceMode::VelocityChange:
            // Written straight into the velocity, so the factor of frozen axes is applied by hand;
            // Bullet's torque calls do that themselves.
            return body.setAngularVelocity(body.getAngularVelocity() + ToBullet(torque) * body.getAngularFactor());
        case ForceMode::Acceleration: {
            // The torque that gives this angular acceleration.
            btMatrix3x3 inertia = body.getInvInertiaTensorWorld().inverse();
            return body.applyTorque(inertia * ToBullet(torque));
        }
    }
}
void RigidBody::AddRelativeTorque(Vector3 torque, ForceMode mode) { AddTorque(Rotation() * torque, mode); }

Vector3 RigidBody::Position() const {
    if (!core->inWorld) return transform->Position();
    core->FollowTransform();
    return core->now.position;
}
Quaternion RigidBody::Rotation() const {
    if (!core->inWorld) return transform->Rotation();
    core->FollowTransform();
    return core->now.rotation;
}
void RigidBody::SetPosition(Vector3 position) { PutAt({position, Rotation()}); }
void RigidBody::SetRotation(Quaternion rotation) { PutAt({Position(), rotation.Normalized()}); }
// The transform is written first, since Place notes its counter. The other way round the next
// FollowTransform would take this write for a new move.
void RigidBody::PutAt(const Pose& pose) {
    if (!IsSound(pose.position)) return;
    transform->SetPose(pose.position, pose.rotation);
    if (core->inWorld) core->Place(pose);
}
// The target waits for AimAtTarget, and a second call before that replaces it. Rotation has a
// target of its own and may be left out.
void RigidBody::MovePosition(Vector3 position) {
    if (!core->kinematic || !core->inWorld) return SetPosition(position);
    if (IsSound(position)) core->targetPosition = position;
}
void RigidBody::MoveRotation(Quaternion rotation) {
    if (!core->kinematic || !core->inWorld) return SetRotation(rotation);
    core->targetRotation = rotation.Normalized();
}

bool RigidBody::IsSleeping() const { return !core->inWorld || !core->body.isActive(); }
// Motion and gathered forces are cleared, so that the body does not start off with them when it
// wakes.
void RigidBody::Sleep() {
    if (core->kinematic) return;
    btRigidBody& body = Formed().body;  // what is new to it would wake it in the next step
    body.setLinearVelocity({0, 0, 0});
    body.setAngularVelocity({0, 0, 0});
    body.clearForces();
    body.forceActivationState(ISLAND_SLEEPING);
}
void RigidBody::WakeUp() { core->Wake(); }
