#pragma once

#include "engine/physics/detail/world.h"

// The wheels of one body. They move in small parts of a physics step, before the solver: what they do to the body is added
// to its velocity.
class Vehicle {
public:
    static void Step(BodyCore& core, float seconds);
    static void WakeWhenAsked(BodyCore& core);  // a body that sleeps while its wheels are told something new

private:
    struct Wheel;
    static void ShareMass(BodyCore& core);
    static bool Touch(const BodyCore& core, WheelCollider& wheel, Wheel& at);
    // For a part of the step, at a speed over the ground.
    static void Press(Wheel& at, Vector3 velocity, float weight, float part);
    static Vector3 Grip(Wheel& at, Vector3 velocity, float part);
    static void Turn(WheelCollider& wheel, float grip, float stiffness, float seconds);
};
