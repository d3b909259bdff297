#pragma once

#include "engine/physics/detail/separating_axes.h"
#include "engine/physics/detail/world.h"

// Questions to one collider alone.
bool CastRay(const ColliderShape& shape, const Ray& ray, float distance, RayHit& hit);
Vector3 NearestPoint(const ColliderShape& shape, Vector3 point);

// Whether a convex shape that moves on like this runs into the other.
bool SweepMeets(const ColliderShape& shape, Vector3 motion, const ColliderShape& other);

// The triangles of a mesh near a box of the world; their corners are in the mesh's own space.
template <class See>
void ForEachTriangle(const ColliderShape& mesh, const btTransform& place, const btVector3& low, const btVector3& high, See see) {
    struct Each : btTriangleCallback {
        explicit Each(See& see) : see(see) {}
        void processTriangle(btVector3* at, int, int) override { see({at[0], at[1], at[2]}); }
        See& see;
    } each(see);
    btVector3 localLow, localHigh;
    btTransformAabb(low, high, 0, place.inverse(), localLow, localHigh);
    static_cast<const btConcaveShape&>(*mesh.shape).processAllTriangles(&each, localLow, localHigh);
}

template <class See>
void ForEachShape(btCollisionObject& object, See see) {
    if (!object.getUserIndex()) return see(ColliderShape::Of(*static_cast<Collider*>(object.getUserPointer())));
    for (const Collider* part : static_cast<BodyCore*>(object.getUserPointer())->parts) see(ColliderShape::Of(*part));
}
template <class See>
void ForEachShapeIn(const PhysicsWorld& world, const btVector3& low, const btVector3& high, See see) {
    world.broadphase.InBox(low, high, [&](btCollisionObject& object) { ForEachShape(object, see); });
}

// A ray through the world for wheels: the nearest thing that is solid for `layer`, none of `self`.
bool CastWheel(const RigidBody& self, int layer, Vector3 from, Vector3 to, RayHit& hit);
