#pragma once

#include "engine/core/object.h"
#include "engine/math/vector.h"

// What a driver does, as the devices or another driver tell it. It is shared: who holds the record sees later changes.
class Torvex_Inputs : public Object {
public:
    Torvex_Inputs() = default;
    Torvex_Inputs(float throttle, float brake, float steer, float handbrake, float clutch, float nos, Vector2 mouse)
        : throttleInput(throttle),
          brakeInput(brake),
          steerInput(steer),
          handbrakeInput(handbrake),
          clutchInput(clutch),
          nosInput(nos),
          mouseInput(mouse) {}

    float throttleInput = 0;   // 0 to 1
    float brakeInput = 0;      // 0 to 1
    float steerInput = 0;      // -1 left to 1 right
    float handbrakeInput = 0;  // 0 to 1
    float clutchInput = 0;     // 0 to 1
    float nosInput = 0;        // 0 to 1
    Vector2 mouseInput;        // looking around

    void Clear();
};
