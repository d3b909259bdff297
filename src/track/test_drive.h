#pragma once

#include "engine/objects/scene_object.h"

// Puts the player into a car: the camera beside this component follows it.
class TestDrive : public Component {
public:
    Ref<SceneObject> car;

    void Start();
};
