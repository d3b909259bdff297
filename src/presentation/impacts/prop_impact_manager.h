#pragma once

#include "engine/assets/content.h"
#include "engine/physics/collider.h"

// The things beside the road that cars knock over.
class PropImpactManager {
public:
    static bool IsPropCollider(const Collider& collider) {
        static const int propLayer = LayerNamed("Torvex_Prop");
        return collider.object->layer == propLayer;
    }
};
