/*
 * Corrects contacts where pieces of wall or road join. TurnContactToFace rewrites one contact with
 * a triangle so that it pushes along the triangle's normal, at a place on the mover that suits
 * this direction. DropCoveredContacts goes through a whole manifold and removes contacts on box
 * faces behind which IsCovered finds a neighbouring box. They share no state, and both rely on the
 * library's rule that the normal on B points towards A.
 */
#include "engine/physics/detail/seams.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>

#include "engine/physics/detail/query.h"

namespace {

constexpr float kLedge = 0.04f;  // m by which a box may stand out from its neighbour, and still count as level with it
constexpr float kGap = 0.1f;     // m that may lie between neighbours
constexpr float kSquarely = 0.99f;  // cosine

bool IsStandingBox(const ColliderShape& shape) {
    return !shape.body && !shape.collider.IsTrigger() && shape.shape->getShapeType() == BOX_SHAPE_PROXYTYPE;
}
btVector3 HalfOf(const ColliderShape& box) { return static_cast<const btBoxShape&>(*box.shape).getHalfExtentsWithMargin(); }

// Whether a neighbour stands right before the box there, in the direction in which the contact pushes.
bool IsCovered(const PhysicsWorld& world, const ColliderShape& box, const btVector3& at, const btVector3& outwards) {
    const btTransform& place = box.object->getWorldTransform();
    const btVector3 half = HalfOf(box), push = outwards * place.getBasis();
    btVector3 inner = half - btVector3(kLedge, kLedge, kLedge), probe = place.invXform(at);
    // A box thinner than twice the ledge would get a negative size here, and the two clamps below
    // would then contradict each other.
    inner.setMax({0, 0, 0});
    probe.setMin(inner);
    probe.setMax(-inner);
    const int side = push.closestAxis();
    // The probe lies just outside the pushed face and a ledge away from its edges. With half sizes
    // (2, 0.5, 0.1) and a contact at (2, 0.2, 0.1) pushing along x, it is (2.1, 0.2, 0.06); a like
    // box that begins at x = 2 covers it.
    probe[side] = std::copysign(half[side] + kGap, push[side]);
    probe = place * probe;

    bool covered = false;
    ForEachShapeIn(world, probe, probe, [&](const ColliderShape& other) {
        // Only a box on the same layer covers: whoever meets this one must meet the neighbour too.
        if (&other == &box || !other.shape || !IsStandingBox(other) || other.collider.object->layer != box.collider.object->layer) return;
        const btVector3 beyond = other.object->getWorldTransform().invXform(probe).absolute() - HalfOf(other);
        covered |= beyond[beyond.maxAxis()] < 0;
    });
    return covered;
}

// An upright box meets a wall with a whole edge, of which the library names one end: pushed there, a car would roll over.
void LevelWithCenterOfMass(const btCollisionObjectWrapper& mover, const btVector3& normal, btVector3& at) {
    if (mover.getCollisionShape()->getShapeType() != BOX_SHAPE_PROXYTYPE || std::abs(normal.y()) > 0.5f) return;
    const btTransform& place = mover.getWorldTransform();
    // Row 1 of the basis holds the heights of the box's three axes, so the largest is the one that
    // stands most upright.
    const int upright = place.getBasis()[1].closestAxis();
    const float half = static_cast<const btBoxShape*>(mover.getCollisionShape())->getHalfExtentsWithMargin()[upright];
    // How far the edge leans from the wall over half its height. With a half height of 0.6, a lean
    // of 0.05 gives 0.03 m and is levelled; 0.1 gives 0.06 m, a real corner contact that stays
    // where it is.
    if (std::abs(normal.dot(place.getBasis().getColumn(upright))) * half > kLedge) return;
    btVector3 within = place.invXform(at);
    // At the height of the center of mass, a level push has no lever to roll the body. The clamp
    // keeps the place on the box.
    within[upright] = Clamp(place.invXform(mover.getCollisionObject()->getWorldTransform().getOrigin())[upright], -half, half);
    at = place * within;
}

}  // namespace

void TurnContactToFace(btManifoldPoint& point, const btCollisionObjectWrapper& mover, const btCollisionObjectWrapper& triangle,
                       bool triangleIsSecond) {
    const auto& shape = static_cast<const btTriangleShape&>(*triangle.getCollisionShape());
    const btVector3 corner = triangle.getWorldTransform() * shape.m_vertices1[0];
    btVector3 normal;
    shape.calcNormal(normal);
    normal = triangle.getWorldTransform().getBasis() * normal;
    // A triangle's winding says nothing about the side the mover is on, so the normal is turned
    // towards the mover's origin.
    if (normal.dot(mover.getWorldTransform().getOrigin() - corner) < 0) normal = -normal;

    btVector3& onMover = triangleIsSecond ? point.m_positionWorldOnA : point.m_positionWorldOnB;
    if (std::abs(normal.dot(point.m_normalWorldOnB)) < kSquarely && mover.getCollisionShape()->isConvex()) {
        // The library's place belongs to its own direction. In ours, the deepest corner is what must be held.
        const btTransform& place = mover.getWorldTransform();
        onMover = place * static_cast<const btConvexShape*>(mover.getCollisionShape())->localGetSupportingVertex(-normal * place.getBasis());
    }
    LevelWithCenterOfMass(mover, normal, onMover);
    (triangleIsSecond ? point.m_localPointA : point.m_localPointB) = mover.getCollisionObject()->getWorldTransform().invXform(onMover);
    // Never deeper than the library found: if it says -0.02 and the face says -0.3, -0.02 stays,
    // and the mover is not thrown out by 30 cm.
    point.m_distance1 = std::max(point.m_distance1, normal.dot(onMover - corner) - shape.getMargin());
    point.m_normalWorldOnB = triangleIsSecond ? normal : -normal;
    // The library later works out places and distance anew from the local points, so both ends
    // must agree with the new normal and distance.
    const btVector3 onTriangle = onMover - normal * point.m_distance1;
    (triangleIsSecond ? point.m_positionWorldOnB : point.m_positionWorldOnA) = onTriangle;
    (triangleIsSecond ? point.m_localPointB : point.m_localPointA) = triangle.getCollisionObject()->getWorldTransform().invXform(onTriangle);
}

void DropCoveredContacts(const PhysicsWorld& world, btPersistentManifold& manifold) {
    if (!manifold.getBody0()->hasContactResponse() || !manifold.getBody1()->hasContactResponse()) return;
    for (const bool second : {false, true}) {
        const btCollisionObject& object = second ? *manifold.getBody1() : *manifold.getBody0();
        // A user index other than 0 marks a body, whose user pointer is no collider.
        if (object.getUserIndex()) continue;
        const ColliderShape& shape = ColliderShape::Of(*PhysicsWorld::ColliderOf(object, -1));
        // Backwards, because removing a contact puts the last one into its place.
        for (int i = IsStandingBox(shape) ? manifold.getNumContacts() : 0; i-- > 0;) {
            const btManifoldPoint& point = manifold.getContactPoint(i);
            const btVector3 at = second ? point.m_positionWorldOnB : point.m_positionWorldOnA;
            if (IsCovered(world, shape, at, second ? point.m_normalWorldOnB : -point.m_normalWorldOnB)) manifold.removeContactPoint(i);
        }
    }
}
