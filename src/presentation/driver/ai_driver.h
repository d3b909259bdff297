#pragma once

#include "engine/objects/scene_object.h"

class Driver_SO;

// The figure at the wheel of a rival's car.
class AIDriver {
public:
    static void Seat(SceneObject& car, const Ref<Driver_SO>& driver);  // as soon as it has loaded; without a figure nothing
};
