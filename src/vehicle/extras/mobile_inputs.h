#pragma once

#include "vehicle/core/generic_component.h"

// What the on-screen controls of touch devices ask for.
class Torvex_MobileInputs : public Torvex_GenericComponent {
public:
    static Ref<Torvex_MobileInputs> Instance();  // empty when the scene has none

    float throttleInput = 0;  // 0 to 1
    float steerInput = 0;     // -1 to 1
    float brakeInput = 0;
    float ebrakeInput = 0;
    float nosInput = 0;

protected:
    Torvex_MobileInputs() = default;
};
