#pragma once

#include "engine/objects/scene_object.h"

// The rig is made for a coupe. Behind a taller car its following cameras stand higher and further off, so that the player sees
// the road over its roof.
class CameraRigFit : public Component {
public:
    float usualHeight = 1.3f;  // m, of the car that needs no change
    // For each metre more
    float rise = 1.45f, setBack = 1.6f, aimRise = 1.05f, arcRise = 1.3f;  // m

    void Awake();
};
