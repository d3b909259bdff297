#pragma once

#include "engine/physics/detail/world.h"

// Questions to one collider alone.
bool CastRay(const ColliderShape& shape, const Ray& ray, float distance, RayHit& hit);
Vector3 NearestPoint(const ColliderShape& shape, Vector3 point);

// A ray through the world for wheels: the nearest thing that is solid for `layer`, none of `self`.
bool CastWheel(const RigidBody& self, int layer, Vector3 from, Vector3 to, RayHit& hit);
