#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

struct ContactPoint {
    Vector3 point;
    Vector3 normal;        // out of the other one, towards the one that is told
    float separation = 0;  // below 0: how deep they overlap
};

// Two colliders that touch, as one side of them hears it: the components on its body's object and on the collider's own.
struct Collision {
    Collider* own = nullptr;
    Collider* collider = nullptr;            // the other one
    RigidBody* body = nullptr;               // that the other one belongs to; null when it stands still
    SceneObject* object = nullptr;           // the other body's, or else the other collider's
    Vector3 impulse;                         // N·s that this side got in the step
    Vector3 relativeVelocity;                // of the other one as seen from this side, before the solver changed it
    std::span<const ContactPoint> contacts;  // empty on exit; valid during the call
};
