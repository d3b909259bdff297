#pragma once

#include "engine/assets/asset.h"

// How the surface of a collider behaves. Tyres also tell the ground by it.
class PhysicsMaterial : public DataAsset {
public:
    // How the values of two touching surfaces become one. Of two different modes the later one in this list holds.
    enum class Combine { Average, Minimum, Multiply, Maximum };

    float friction = 0.6f;
    float bounciness = 0;
    Combine frictionCombine = Combine::Average;
    Combine bounceCombine = Combine::Average;
};
