#pragma once

#include "engine/physics/detail/world.h"

// Questions to one collider alone.
bool CastRay(const ColliderShape& shape, const Ray& ray, float distance, RayHit& hit);
Vector3 NearestPoint(const ColliderShape& shape, Vector3 point);

// Whether a part of a body that moves on like this runs into something. What it touches already does not count.
bool Meets(const ColliderShape& part, Vector3 motion, const ColliderShape& other);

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
