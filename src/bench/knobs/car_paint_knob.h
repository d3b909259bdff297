// Paints cars with other variants of their shader.
#pragma once

#include "engine/core.h"

class CarPaintKnob {
public:
    static bool IsValidArm(std::string_view arm);
    static Routine WarmUp(List<std::string> arms, int settleFrames);
    static void ReleaseAll();
};
