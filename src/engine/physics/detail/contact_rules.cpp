#include "engine/physics/detail/contact_rules.h"

#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

#include "engine/physics/detail/seams.h"
#include "engine/physics/detail/world.h"

namespace {

const Collider* ColliderOfShape(const btCollisionShape* shape) { return static_cast<const Collider*>(shape->getUserPointer()); }

// Parts of two bodies, or of a body and something that stands.
bool ShapesMayTouch(const btCollisionShape* a, const btCollisionShape* b) {
    const Collider *first = ColliderOfShape(a), *second = ColliderOfShape(b);
    return !first || !second || PhysicsWorld::Existing()->MayTouch(*first, *second);
}

bool AnyPartMayTouch(const Collider& one, const BodyCore& body) {
    return std::ranges::any_of(body.parts, [&](const Collider* part) { return PhysicsWorld::Existing()->MayTouch(one, *part); });
}

bool ObjectsMayTouch(const btCollisionObject& a, const btCollisionObject& b) {
    const BodyCore *bodyA = BodyOf(a), *bodyB = BodyOf(b);
    if ((bodyA && !bodyA->detects) || (bodyB && !bodyB->detects)) return false;
    const bool solid = a.hasContactResponse() && b.hasContactResponse();
    if (solid && (!bodyA || bodyA->kinematic) && (!bodyB || bodyB->kinematic)) return false;  // neither would give way
    const Collider *one = SingleCollider(a), *other = SingleCollider(b);
    if (one && other) return PhysicsWorld::Existing()->MayTouch(*one, *other);
    // A trigger that its own body carries hears nothing of that body.
    if (one && bodyB) return ColliderShape::Of(*one).body != &bodyB->owner && AnyPartMayTouch(*one, *bodyB);
    if (other && bodyA) return ColliderShape::Of(*other).body != &bodyA->owner && AnyPartMayTouch(*other, *bodyA);
    return true;
}

void Near(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
    auto& a = *static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject);
    auto& b = *static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
    if (ObjectsMayTouch(a, b)) {
        btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
    } else if (pair.m_algorithm) {
        pair.m_algorithm->~btCollisionAlgorithm();
        dispatcher.freeCollisionAlgorithm(pair.m_algorithm);
        pair.m_algorithm = nullptr;
    }
}

float Combine(float a, float b, PhysicsMaterial::Combine how) {
    switch (how) {
        case PhysicsMaterial::Combine::Average: return (a + b) / 2;
        case PhysicsMaterial::Combine::Minimum: return std::min(a, b);
        case PhysicsMaterial::Combine::Multiply: return a * b;
        case PhysicsMaterial::Combine::Maximum: return std::max(a, b);
    }
    return a;
}

const PhysicsMaterial& MaterialOf(const Collider* collider) {
    static const PhysicsMaterial& plain = *new PhysicsMaterial;
    return collider && collider->material ? *collider->material : plain;
}

// A triangle's wrapper leads to that of its mesh, which knows the collider.
const Collider* ColliderOf(const btCollisionObjectWrapper* wrapper) {
    for (; wrapper; wrapper = wrapper->m_parent)
        if (const Collider* collider = ColliderOfShape(wrapper->getCollisionShape())) return collider;
    return nullptr;
}

bool ContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int, const btCollisionObjectWrapper* b, int,
                  int) {
    const Collider *first = ColliderOf(a), *second = ColliderOf(b);
    if (b->getCollisionShape()->getShapeType() == TRIANGLE_SHAPE_PROXYTYPE) TurnContactToFace(point, *a, *b, true);
    else if (a->getCollisionShape()->getShapeType() == TRIANGLE_SHAPE_PROXYTYPE) TurnContactToFace(point, *b, *a, false);
    const PhysicsMaterial &one = MaterialOf(first), &other = MaterialOf(second);
    point.m_combinedFriction = Combine(one.friction, other.friction, std::max(one.frictionCombine, other.frictionCombine));
    point.m_combinedRestitution = Combine(one.bounciness, other.bounciness, std::max(one.bounceCombine, other.bounceCombine));
    point.m_index0 = first ? ColliderShape::Of(*first).index : -1;
    point.m_index1 = second ? ColliderShape::Of(*second).index : -1;
    return true;
}

}  // namespace

void SetContactRules(btCollisionDispatcher& dispatcher) {
    dispatcher.setNearCallback(&Near);
    gContactAddedCallback = &ContactAdded;
    gCompoundChildShapePairCallback = &ShapesMayTouch;
    gCompoundCompoundChildShapePairCallback = &ShapesMayTouch;
}
