/*
 * Keeps quick things from being missed between two places of a step. TimeToNextImpact looks ahead:
 * it sweeps a box around each part of a continuously detected body along its velocity, and
 * shortens the step to the earliest passage that would go deep. FindCrossedTriggers looks back
 * over the step just made, from `before` to `now`, and hands what was passed to world.encounters.
 * Both gather candidates from a generous reach first and then let PassageOf decide, but the first
 * reads the solver's places and the second the colliders' own.
 */
#include "engine/physics/detail/fast_things.h"

#include "engine/physics/detail/query.h"
#include "engine/platform/counter.h"

namespace {

constexpr float kDeep = 0.35f;   // of half a shape's thickness
constexpr float kSlack = 0.03f;  // m by which it gets in, so that the contact is surely found

int64_t ignoredSweeps = 0;
const Counter ignored("Ignored Sweeps", [] { return ignoredSweeps; });

TurnedBox BoxOf(const ColliderShape& shape, const btTransform& place) { return TurnedBox::Around(*shape.shape, place); }

// Where the solver has it, also between two parts of a step.
btTransform SolverPlace(const ColliderShape& shape) {
    if (!shape.body) return shape.object->getWorldTransform();
    const BodyCore& core = BodyCore::Of(*shape.body);
    // The frame leads from the solver's body into the space of inBody, so its inverse is needed to
    // come back.
    return core.body.getWorldTransform() * ToBullet(core.frame.Inverse() * shape.inBody);
}
btVector3 VelocityOf(const ColliderShape& shape) { return shape.body ? BodyCore::Of(*shape.body).body.getLinearVelocity() : btVector3(0, 0, 0); }

struct Reach {
    btVector3 low, high;
    Reach(const TurnedBox& box, const btVector3& way, float around) {
        btTransformAabb(box.half, around, box.place, low, high);
        // Covers both ends of the way: a box from -1 to 1 with a way of 3 reaches from -1 to 4.
        low.setMin(low + way);
        high.setMax(high + way);
    }
};

template <class See>
void ForEachPassage(const TurnedBox& box, const btVector3& way, const ColliderShape& other, See see) {
    const btTransform place = SolverPlace(other);
    if (other.shape->isConvex()) return see(PassageOf(box, way, BoxOf(other, place)));
    if (other.shape->getShapeType() == STATIC_PLANE_PROXYTYPE) {
        const btVector3 up = place.getBasis().getColumn(1);
        // Height of the box's lowest corner over the plane; negative when it is already through. A
        // box that does not come down is not reported at all.
        const float height = up.dot(box.place.getOrigin() - place.getOrigin()) - (up * box.place.getBasis()).absolute().dot(box.half);
        if (const float falling = -up.dot(way); falling > 0) see(Passage{height / falling, INFINITY, falling});
        return;
    }
    const Reach reach(box, way, 0);
    ForEachTriangle(other, place, reach.low, reach.high, [&](const btVector3(&corners)[3]) {
        const btVector3 triangle[] = {place * corners[0], place * corners[1], place * corners[2]};
        see(PassageOf(box, way, triangle));
    });
}

float FastestSpeed(const PhysicsWorld& world) {
    float fastest = 0;
    for (const RigidBody* body : world.bodies) fastest = std::max(fastest, BodyCore::Of(*body).body.getLinearVelocity().length2());
    return std::sqrt(fastest);
}

btVector3 WayOfStep(const ColliderShape& shape) {
    if (!shape.body) return {0, 0, 0};
    const BodyCore& core = BodyCore::Of(*shape.body);
    return ToBullet(core.now.position - core.before.position);
}

// Backwards from where both are now.
bool HasCrossed(const ColliderShape& shape, const ColliderShape& other) {
    if (!other.shape->isConvex()) return false;
    const btVector3 back = WayOfStep(other) - WayOfStep(shape);
    const Passage passage = PassageOf(BoxOf(shape, ToBullet(shape.Place())), back, BoxOf(other, ToBullet(other.Place())));
    // Only a passage wholly inside the step counts, not an overlap at either end. Moved 2 m, with
    // half sizes 0.2 and 0.1 along the way: a trigger 1 m back gives 0.35 to 0.65, crossed; one
    // 0.2 m back gives an enter of -0.05, so they still overlap now.
    if (!passage.Meets() || passage.enter <= 0 || passage.leave >= 1) return false;
    const bool boxes = shape.shape->getShapeType() == BOX_SHAPE_PROXYTYPE && other.shape->getShapeType() == BOX_SHAPE_PROXYTYPE;
    // For other shapes the boxes are only hulls, so the real shape is swept as well.
    return boxes || SweepMeets(shape, FromBullet(back), other);
}

}  // namespace

float TimeToNextImpact(const PhysicsWorld& world, float seconds) {
    const float othersWay = FastestSpeed(world) * seconds;
    float share = 1;
    for (const RigidBody* body : world.bodies) {
        const BodyCore& core = BodyCore::Of(*body);
        if (core.detection == CollisionDetection::Discrete || core.kinematic || !core.detects) continue;
        for (const Collider* collider : core.parts) {
            const ColliderShape& part = ColliderShape::Of(*collider);
            const float deep = std::max(part.thickness * kDeep, 0.01f);
            // No body is faster than the fastest, so two of them near each other by at most twice
            // othersWay.
            if (2 * othersWay < deep) continue;
            const TurnedBox box = BoxOf(part, SolverPlace(part));
            const Reach reach(box, VelocityOf(part) * seconds, othersWay);
            ForEachShapeIn(world, reach.low, reach.high, [&](const ColliderShape& other) {
                if (other.body == body || other.collider.IsTrigger() || !world.MayTouch(*collider, other.collider)) return;
                if (other.collider.ignoredBySweeps) return void(++ignoredSweeps);
                const btVector3 way = (VelocityOf(part) - VelocityOf(other)) * seconds;
                if (way.length() < deep) return;
                ForEachPassage(box, way, other, [&](const Passage& passage) {
                    // What counts is the depth gained in the rest of the way. Passing this test
                    // means closing is at least deep, so the divisions below hold and share stays
                    // at most 1. With thickness 0.2, deep is 0.07; entering at 0.5 with a closing
                    // of 2 leaves 1 m to go, and share becomes 0.5 + 0.03 / 2 = 0.515.
                    if (!passage.Meets() || passage.closing * (1 - std::max(passage.enter, 0.f)) < deep) return;
                    share = std::min(share, passage.enter > 0 ? passage.enter + std::min(deep, kSlack) / passage.closing
                                                              : deep / passage.closing);
                });
            });
        }
    }
    return seconds * share;
}

void FindCrossedTriggers(PhysicsWorld& world) {
    float longest = 0;
    for (const Collider* collider : world.carried) longest = std::max(longest, WayOfStep(ColliderShape::Of(*collider)).length());
    for (Collider* collider : world.carried) {
        const ColliderShape& shape = ColliderShape::Of(*collider);
        const btVector3 way = WayOfStep(shape);
        // WayOfStep is zero without a body, so the test of the way must come before shape.body is
        // used.
        if (!shape.shape || way.fuzzyZero() || !shape.body->DetectsCollisions()) continue;
        const TurnedBox box = BoxOf(shape, ToBullet(shape.Place()));
        // Measured along the way: a car that slides sideways counts with its width.
        const float length = 2 * (way.normalized() * box.place.getBasis()).absolute().dot(box.half);
        if (way.length() + longest < length) continue;  // too long to get past anything
        const Reach reach(box, -way, longest);
        ForEachShapeIn(world, reach.low, reach.high, [&](const ColliderShape& other) {
            if (other.body == shape.body || !(collider->IsTrigger() || other.collider.IsTrigger())) return;
            if (other.body && !other.body->DetectsCollisions()) return;
            // When both have moved, the pair can arrive twice, once from each side.
            if (world.MayTouch(*collider, other.collider) && HasCrossed(shape, other)) world.encounters.AddCrossing(*collider, other.collider);
        });
    }
}
