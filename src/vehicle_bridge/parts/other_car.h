// What the player's sensors need to know of a collider that they meet.
#pragma once

#include "engine/assets/layer_set.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

// All colliders of one car lead to the same.
inline Ref<Transform> CarOf(const Collider& collider) {
    const RigidBody* body = collider.AttachedBody();
    return body ? body->transform : collider.transform;
}

// Not one of the triggers with which a car looks about.
inline bool IsBodyOf(const Collider& collider, LayerSet layers) {
    return !collider.IsTrigger() && layers.Contains(collider.object->layer);
}

// Makes the collider a trigger that nothing else meets.
inline void WatchOnly(Collider& sensor, LayerSet layers) {
    sensor.SetTrigger(true);
    sensor.excludedLayers = ~layers.mask;
}

inline float SpeedKmhOf(const RigidBody& body) { return body.Velocity().Length() * 3.6f; }
