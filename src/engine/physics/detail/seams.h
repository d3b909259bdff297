// Walls and roads are made of pieces. Where two of them join, each has an edge that nothing can really touch: a car that
// slides along must not be stopped by it.
#pragma once

#include "engine/physics/detail/bullet.h"

class PhysicsWorld;

// A contact with a triangle of a standing mesh pushes square to the triangle, never along it.
void TurnContactToFace(btManifoldPoint& point, const btCollisionObjectWrapper& mover, const btCollisionObjectWrapper& triangle,
                       bool triangleIsSecond);

// Takes out the contacts on those sides of standing boxes that their neighbours cover.
void DropCoveredContacts(const PhysicsWorld& world, btPersistentManifold& manifold);
