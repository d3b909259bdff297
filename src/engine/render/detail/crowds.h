#pragma once

#include "engine/standard.h"

// What Drawing::DrawMany has asked for in this frame.
class Crowds {
public:
    static void Draw(uint32_t layers, int fromQueue, int toQueue);
};
