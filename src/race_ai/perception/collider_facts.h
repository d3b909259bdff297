// How large colliders are and whose they are.
#pragma once

#include "engine/physics/collider.h"

class Torvex_RivalAI;
class TrafficCar;

namespace RaceAI {

struct ColliderFacts {
    Ref<TrafficCar> traffic;     // that it belongs to
    Ref<Torvex_RivalAI> driver;  // of the car that it belongs to
    std::optional<Bounds> box;   // in its own space, of a box or a mesh

    static const ColliderFacts& Of(const Collider& collider);  // remembered for all drivers; holds until the next call
};

void ListSolidsBelow(const Transform& root, std::vector<Ref<Collider>>& solids);  // no triggers, but inactive ones

// The box around one of `owner`'s space, in another space.
Bounds BoxIn(const Transform& space, const Transform& owner, const Bounds& box);
void Include(std::optional<Bounds>& all, const Bounds& one);

// Half of how far something reaches along an axis.
float HalfExtent(const Bounds& worldBox, Vector3 axis);
float HalfExtent(Vector3 localHalfSize, const Transform& owner, Vector3 axis);
float HalfExtent(const Collider& collider, Vector3 axis);  // as it is turned
float HalfExtent(Vector3 bodyForward, float halfLength, float halfWidth, Vector3 flatAxis);

}  // namespace RaceAI
