#pragma once

#include "engine/objects/scene_object.h"

class CarBehaviorBaseline_SO;
struct CarPhysicsSpec;

// Writes what a car's profile and upgrades come to into its simulation, which then wakes up ready.
class CarPhysicsApplier {
public:
    static constexpr float Gravity = 9.81f;  // m/s²

    // The baseline may be empty. Throws for an active car, one that lacks a part, and values that no car can have; what was
    // written until then stays.
    static void ApplyBeforeActivation(SceneObject& car, const CarPhysicsSpec& spec, const Ref<CarBehaviorBaseline_SO>& baseline);
};
