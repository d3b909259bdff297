#include "engine/physics/detail/world.h"

#include "engine/app/loop.h"
#include "engine/core/scratch.h"
#include "engine/objects/below.h"
#include "engine/physics/detail/contact_rules.h"
#include "engine/physics/detail/fast_things.h"
#include "engine/physics/detail/joint_core.h"
#include "engine/physics/detail/query.h"
#include "engine/physics/detail/seams.h"
#include "engine/physics/detail/vehicle.h"
#include "engine/time/clock.h"

namespace {

std::unique_ptr<PhysicsWorld>& Existing_() {
    static auto& world = *new std::unique_ptr<PhysicsWorld>;
    return world;
}

RigidBody* BodyAbove(const Component& part) {
    for (const Transform* at = part.transform; at; at = at->Parent())
        for (Component* component : at->object->Components())
            if (auto* body = ComponentAs<RigidBody>(component); body && BodyCore::Of(*body).inWorld) return body;
    return nullptr;
}
Pose PoseOf(const Transform& transform) { return {transform.Position(), transform.Rotation()}; }

template <class T>
void InsertByCreation(std::vector<T*>& row, T& item) {
    auto at = std::upper_bound(row.begin(), row.end(), &item, [](const T* a, const T* b) { return a->Id() < b->Id(); });
    row.insert(at, &item);
}

const Loop::Part beforeStep(
    Phase::BeforeStep,
    [] {
        if (PhysicsWorld* world = PhysicsWorld::Existing()) world->BeforeStep();
    },
    -100);
const Loop::Part solver(Phase::Solver, [] {
    if (PhysicsWorld* world = PhysicsWorld::Existing()) world->Step();
});
const Loop::Part afterSteps(
    Phase::AfterSteps,
    [] {
        if (PhysicsWorld* world = PhysicsWorld::Existing()) world->AfterSteps();
    },
    -100);

}  // namespace

PhysicsWorld* PhysicsWorld::Existing() { return Existing_().get(); }
PhysicsWorld& PhysicsWorld::Get() {
    if (!Existing_()) Existing_() = std::make_unique<PhysicsWorld>();
    return *Existing_();
}

PhysicsWorld::PhysicsWorld() : dispatcher(&configuration), world(&dispatcher, &broadphase, &solver, &configuration) {
    world.setForceUpdateAllAabbs(false);
    world.setGravity({0, 0, 0});  // each body has its own
    SetContactRules(dispatcher);
}
PhysicsWorld::~PhysicsWorld() = default;

void PhysicsWorld::EndIfEmpty() {
    if (bodies.empty() && colliderCount == 0 && joints.empty() && wheels.empty()) Existing_().reset();
}

// --- bodies ---

void PhysicsWorld::Add(RigidBody& body) {
    BodyCore& core = BodyCore::Of(body);
    core.inWorld = true;
    InsertByCreation(bodies, body);
    core.seenChanges = ~body.transform->Changes();
    core.FollowTransform();
    wheelsChanged = true;
    // The library sorts a body by what it is when it comes; it may become something else later.
    core.body.setCollisionFlags(btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
    world.addRigidBody(&core.body, Broadphase::Moving, Broadphase::Still | Broadphase::Moving);
    core.ApplyKind();
    core.Wake();
    FormBelow(*body.object);
}

void PhysicsWorld::Remove(RigidBody& body) {
    BodyCore& core = BodyCore::Of(body);
    if (!core.inWorld) return;
    if (std::exchange(core.shown, false)) core.ShowTransform(core.now);
    core.inWorld = false;
    Scratch<Collider*> own;
    std::ranges::copy_if(carried, std::back_inserter(own), [&](auto* one) { return ColliderShape::Of(*one).body == &body; });
    for (Collider* collider : own) {
        Detach(ColliderShape::Of(*collider));
        FormAnew(*collider);
    }
    for (WheelCollider* wheel : std::exchange(core.wheels, {})) wheel->body = nullptr;
    wheelsChanged = true;
    JointCore::ReleaseAllOf(body, joints);
    world.removeRigidBody(&core.body);
    std::erase(bodies, &body);
    EndIfEmpty();
}

// --- wheels ---

void PhysicsWorld::Add(WheelCollider& wheel) {
    InsertByCreation(wheels, wheel);
    wheelsChanged = true;
}

void PhysicsWorld::Remove(WheelCollider& wheel) {
    if (wheel.body) std::erase(BodyCore::Of(*wheel.body).wheels, &wheel);
    wheel.body = nullptr;
    std::erase(wheels, &wheel);
    EndIfEmpty();
}

void PhysicsWorld::FindWheels() {
    if (!std::exchange(wheelsChanged, false)) return;
    for (RigidBody* body : bodies) BodyCore::Of(*body).wheels.clear();
    for (WheelCollider* wheel : wheels) {
        wheel->body = BodyAbove(*wheel);
        if (wheel->body) BodyCore::Of(*wheel->body).wheels.push_back(wheel);
    }
}

// --- colliders ---

void PhysicsWorld::Add(Collider& collider) {
    ColliderShape::Of(collider).inWorld = true;
    ++colliderCount;
    FormAnew(collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    ColliderShape& shape = ColliderShape::Of(collider);
    if (!shape.inWorld) return;
    Detach(shape);
    shape.inWorld = false;
    if (std::exchange(shape.waiting, false)) std::erase(waiting, &collider);
    --colliderCount;
    EndIfEmpty();
}

void PhysicsWorld::FormAnew(Collider& collider) {
    ColliderShape& shape = ColliderShape::Of(collider);
    if (shape.inWorld && !std::exchange(shape.waiting, true)) waiting.push_back(&collider);
}

void PhysicsWorld::FormBelow(SceneObject& object) {
    ForEachBelow<Collider>(object, [this](Collider& collider) { FormAnew(collider); });
}

void PhysicsWorld::Attach(ColliderShape& shape) {
    Collider& collider = shape.collider;
    shape.body = BodyAbove(collider);
    if (shape.body) InsertByCreation(carried, collider);
    else shape.Watch(*collider.transform);
    shape.scale = collider.transform->Scale();
    TakeLayer(shape);
    shape.seenMove = shape.LastMove();
    collider.MakeShape(shape, shape.scale);
    if (!shape.shape) return;
    shape.shape->setUserPointer(&collider);
    btVector3 low, high;
    shape.shape->getAabb(btTransform::getIdentity(), low, high);
    shape.thickness = (high - low)[(high - low).minAxis()] / 2;
    if (shape.body) {
        BodyCore& core = BodyCore::Of(*shape.body);
        shape.inBody = PoseOf(*shape.body->transform).Inverse() * PoseOf(*collider.transform) * shape.offset;
        if (!collider.trigger) {
            shape.index = static_cast<int>(core.parts.size());
            core.parts.push_back(&collider);
            core.partsChanged = true;
            return;
        }
    }
    shape.object = std::make_unique<btCollisionObject>();
    btCollisionObject& object = *shape.object;
    object.setCollisionShape(shape.shape.get());
    shape.PutObject();
    object.setUserPointer(&collider);
    object.setUserIndex(0);
    object.setCollisionFlags(object.getCollisionFlags() | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK |
                             (collider.trigger ? btCollisionObject::CF_NO_CONTACT_RESPONSE : 0));
    // What stands still costs nothing per step; triggers notice sleeping bodies too.
    object.forceActivationState(collider.trigger ? DISABLE_DEACTIVATION : ISLAND_SLEEPING);
    if (shape.body) return world.addCollisionObject(&object, Broadphase::Moving, Broadphase::Still | Broadphase::Moving);
    // The library would walk it in every step, if it knew of it.
    shape.shape->getAabb(object.getWorldTransform(), low, high);
    const btVector3 margin(gContactBreakingThreshold, gContactBreakingThreshold, gContactBreakingThreshold);
    object.setBroadphaseHandle(broadphase.createProxy(low - margin, high + margin, 0, &object, Broadphase::Still, Broadphase::Moving, &dispatcher));
}

void PhysicsWorld::Detach(ColliderShape& shape) {
    shape.StopWatching();
    if (std::exchange(shape.moved, false)) std::erase(moved, &shape.collider);
    if (shape.body) std::erase(carried, &shape.collider);
    if (shape.object) {
        if (shape.body) world.removeCollisionObject(shape.object.get());
        else broadphase.destroyProxy(shape.object->getBroadphaseHandle(), &dispatcher);
        shape.object.reset();
    }
    if (shape.index >= 0) {
        BodyCore& core = BodyCore::Of(*shape.body);
        // The library must not meet a form that no longer exists, not even before the next step.
        core.shape.removeChildShape(shape.shape.get());
        core.parts.erase(core.parts.begin() + shape.index);
        for (size_t i = 0; i < core.parts.size(); ++i) ColliderShape::Of(*core.parts[i]).index = static_cast<int>(i);
        core.partsChanged = true;
        if (core.body.getBroadphaseHandle())
            broadphase.getOverlappingPairCache()->cleanProxyFromPairs(core.body.getBroadphaseHandle(), &dispatcher);
        shape.index = -1;
    }
    shape.body = nullptr;
    shape.shape.reset();
}

void ColliderShape::OnMoved() {
    if (!std::exchange(moved, true)) PhysicsWorld::Get().moved.push_back(&collider);
}

// The collider's object has moved, by itself or below its body.
void PhysicsWorld::Follow(ColliderShape& shape) {
    Collider& collider = shape.collider;
    if (BodyAbove(collider) != shape.body || collider.transform->Scale() != shape.scale) return FormAnew(collider);
    shape.seenMove = shape.LastMove();
    if (!shape.body) shape.Watch(*collider.transform);
    if (!shape.shape) return;
    if (shape.body) {
        Pose place = PoseOf(*shape.body->transform).Inverse() * PoseOf(*collider.transform) * shape.offset;
        // Whoever only hears of a move above both has not moved within its body.
        if ((place.position - shape.inBody.position).LengthSquared() < 1e-10f &&
            std::abs(Dot(place.rotation, shape.inBody.rotation)) > 1 - 1e-7f)
            return;
        shape.inBody = place;
        if (shape.index >= 0) BodyCore::Of(*shape.body).partsChanged = true;
        return;
    }
    shape.PutObject();
    world.updateSingleAabb(shape.object.get());
}

void PhysicsWorld::FormWaiting() {
    if (waiting.empty()) return;
    std::sort(waiting.begin(), waiting.end(), [](const Collider* a, const Collider* b) { return a->Id() < b->Id(); });
    for (Collider* collider : Scratch(std::move(waiting))) {
        ColliderShape& shape = ColliderShape::Of(*collider);
        shape.waiting = false;
        Detach(shape);
        Attach(shape);
    }
}

void PhysicsWorld::FollowLayer(ColliderShape& shape) {
    const Collider& collider = shape.collider;
    if (collider.object->layer == shape.layer && collider.excludedLayers == shape.excluded) return;
    TakeLayer(shape);
    Refilter(collider);
}

void PhysicsWorld::TakeLayer(ColliderShape& shape) {
    shape.layer = shape.collider.object->layer;
    shape.excluded = shape.collider.excludedLayers;
    if (shape.body) carriedLayers |= 1u << (shape.layer & 31);
}

void PhysicsWorld::Sync() {
    for (RigidBody* body : bodies) BodyCore::Of(*body).FollowTransform();
    for (Collider* collider : Scratch(std::move(moved))) {
        ColliderShape& shape = ColliderShape::Of(*collider);
        shape.moved = false;
        if (!shape.waiting) Follow(shape);
    }
    for (Collider* collider : carried) {
        ColliderShape& shape = ColliderShape::Of(*collider);
        if (shape.waiting) continue;
        if (shape.LastMove() != shape.seenMove) Follow(shape);
        FollowLayer(shape);
    }
    // The layer of what stands matters only for the contacts that it has.
    const auto& pairs = broadphase.getOverlappingPairCache()->getOverlappingPairArray();
    for (int i = 0; i < pairs.size(); ++i)
        for (const btBroadphaseProxy* proxy : {pairs[i].m_pProxy0, pairs[i].m_pProxy1})
            if (proxy->m_collisionFilterGroup == Broadphase::Still)
                FollowLayer(ColliderShape::Of(*SingleCollider(*static_cast<btCollisionObject*>(proxy->m_clientObject))));
    FormWaiting();
    FindWheels();
    for (RigidBody* body : bodies)
        if (BodyCore& core = BodyCore::Of(*body); core.partsChanged) core.Rebuild();
}

// --- who meets whom ---

bool PhysicsWorld::MayTouch(const Collider& a, const Collider& b) const {
    const ColliderShape &one = ColliderShape::Of(a), &other = ColliderShape::Of(b);
    const int layerA = a.object->layer & 31, layerB = b.object->layer & 31;
    const uint32_t bitA = 1u << layerA, bitB = 1u << layerB;
    if (PhysicsSettings::Get().ignoredLayers[layerA] & bitB) return false;
    if ((a.excludedLayers & bitB) || (b.excludedLayers & bitA)) return false;
    if (one.body && (one.body->excludedLayers & bitB)) return false;
    if (other.body && (other.body->excludedLayers & bitA)) return false;
    return !(one.ignoredPairs && other.ignoredPairs && Physics::IsPairIgnored(a, b));
}

void PhysicsWorld::Refilter(const Collider& collider) {
    const ColliderShape& shape = ColliderShape::Of(collider);
    btCollisionObject* object = shape.index >= 0 ? &BodyCore::Of(*shape.body).body : shape.object.get();
    if (object && object->getBroadphaseHandle())
        broadphase.getOverlappingPairCache()->cleanProxyFromPairs(object->getBroadphaseHandle(), &dispatcher);
}

void PhysicsWorld::Refilter(const RigidBody& body) {
    btBroadphaseProxy* proxy = BodyCore::Of(body).body.getBroadphaseHandle();
    if (proxy) broadphase.getOverlappingPairCache()->cleanProxyFromPairs(proxy, &dispatcher);
}

void PhysicsWorld::RefilterAll() {
    for (const Collider* collider : carried) Refilter(*collider);  // every pair has one of them
}

Collider* PhysicsWorld::ColliderOf(const btCollisionObject& object, int index) {
    if (!object.getUserIndex()) return static_cast<Collider*>(object.getUserPointer());
    const auto& parts = static_cast<BodyCore*>(object.getUserPointer())->parts;
    if (parts.empty()) return nullptr;
    return parts[index >= 0 && static_cast<size_t>(index) < parts.size() ? static_cast<size_t>(index) : 0];
}

// --- the step ---

void PhysicsWorld::BeforeStep() {
    for (RigidBody* body : bodies) {
        BodyCore& core = BodyCore::Of(*body);
        core.FollowTransform();
        if (std::exchange(core.shown, false)) core.ShowTransform(core.now);
    }
}

void PhysicsWorld::BeginBodies(float seconds) {
    for (RigidBody* body : bodies) {
        BodyCore& core = BodyCore::Of(*body);
        core.before = core.now;
        if (core.kinematic) core.AimAtTarget(seconds);
        if (!core.wheels.empty()) Vehicle::WakeWhenAsked(core);
        if (core.kinematic || !core.body.isActive()) continue;
        btRigidBody& plain = core.body;
        plain.setLinearVelocity(plain.getLinearVelocity() * std::max(0.f, 1 - core.linearDamping * seconds));
        plain.setAngularVelocity(plain.getAngularVelocity() * std::max(0.f, 1 - core.angularDamping * seconds));
        if (!core.wheels.empty()) Vehicle::Step(core, seconds);
    }
    for (Collider* collider : carried)
        if (ColliderShape& shape = ColliderShape::Of(*collider); shape.IsCarried() && shape.object)
            shape.PutObject();
}

void PhysicsWorld::RememberSpeeds() {
    for (RigidBody* body : bodies) {
        BodyCore& core = BodyCore::Of(*body);
        core.velocityBefore = FromBullet(core.body.getLinearVelocity());
        core.angularVelocityBefore = FromBullet(core.body.getAngularVelocity());
    }
}

void PhysicsWorld::Solve(float seconds) {
    constexpr int kMostParts = 12;
    const float shortest = seconds / 100;
    world.BeginStep();
    float left = seconds;
    for (int parts = 1; left > 0; ++parts) {
        float part = parts < kMostParts ? std::max(TimeToNextImpact(*this, left), shortest) : left;
        if (left - part < shortest) part = left;
        RememberSpeeds();
        world.StepPart(part, part / seconds);
        encounters.Gather(*this);
        left -= part;
        for (RigidBody* body : bodies)
            if (BodyCore& core = BodyCore::Of(*body); core.kinematic) core.MoveTowardsTarget(1 - left / seconds);
    }
    world.EndStep();
}

void PhysicsWorld::EndBodies() {
    for (RigidBody* body : bodies) {
        BodyCore& core = BodyCore::Of(*body);
        btRigidBody& plain = core.body;
        if (!core.kinematic && !plain.isActive()) continue;
        btVector3 turn = plain.getAngularVelocity();
        if (float speed = turn.length(); !core.kinematic && speed > core.maximumAngularSpeed)
            plain.setAngularVelocity(turn * (core.maximumAngularSpeed / speed));
        core.now = core.kinematic ? core.target : FromBullet(plain.getWorldTransform()) * core.frame.Inverse();
        core.now.rotation = core.now.rotation.Normalized();
        core.ShowTransform(core.now);
    }
}

void PhysicsWorld::Step() {
    float seconds = Time::PhysicsDelta();
    Sync();
    for (ConfigurableJoint* joint : Scratch<ConfigurableJoint*>(joints)) JointCore::Prepare(*joint);
    BeginBodies(seconds);
    Solve(seconds);
    for (ConfigurableJoint* joint : joints) JointCore::Project(*joint);
    EndBodies();
    FindCrossedTriggers(*this);
    lastStep = Time::Now();
    encounters.Sort();
    JointCore::EndBroken(joints);
    // Whoever is told may end the last thing of this world, and so the world.
    Encounters told = std::move(encounters);
    told.Tell();
    if (PhysicsWorld* still = Existing(); still == this) encounters = std::move(told);
}

void PhysicsWorld::AfterSteps() {
    float part = Clamp01(static_cast<float>((Time::Now() - lastStep) / Time::PhysicsDelta()));
    for (RigidBody* body : bodies) {
        BodyCore& core = BodyCore::Of(*body);
        core.FollowTransform();
        if (core.interpolation == Interpolation::None) continue;
        if (core.before.position == core.now.position && core.before.rotation == core.now.rotation) continue;
        float share = core.interpolation == Interpolation::Interpolate ? part : 1 + part;
        core.ShowTransform({LerpUnclamped(core.before.position, core.now.position, share),
                            SlerpUnclamped(core.before.rotation, core.now.rotation, share)});
        core.shown = true;
    }
}

// Things that overlap are pushed apart by a share of the depth in each step: in a part of it, by as much less.
void PhysicsWorld::Dynamics::StepPart(float seconds, float ofStep) {
    const btContactSolverInfo plain;
    m_solverInfo.m_erp = plain.m_erp * ofStep;
    m_solverInfo.m_erp2 = plain.m_erp2 * ofStep;
    m_solverInfo.m_timeStep = seconds;
    internalSingleStepSimulation(seconds);
}

void PhysicsWorld::Dynamics::calculateSimulationIslands() {
    // Bodies may ask to be pushed apart more slowly.
    float perMetre = m_solverInfo.m_erp2 / m_solverInfo.m_timeStep;
    for (int i = 0; i < m_dispatcher1->getNumManifolds(); ++i) {
        btPersistentManifold& manifold = *m_dispatcher1->getManifoldByIndexInternal(i);
        DropCoveredContacts(*Existing(), manifold);
        float speed = BT_LARGE_FLOAT;
        for (const btCollisionObject* object : {manifold.getBody0(), manifold.getBody1()})
            if (const BodyCore* core = BodyOf(*object)) speed = std::min(speed, core->maximumDepenetrationSpeed);
        if (speed >= BT_LARGE_FLOAT) continue;
        for (int p = 0; p < manifold.getNumContacts(); ++p) {
            btManifoldPoint& point = manifold.getContactPoint(p);
            point.setDistance(std::max(point.getDistance(), -speed / perMetre));
        }
    }
    btDiscreteDynamicsWorld::calculateSimulationIslands();
}
