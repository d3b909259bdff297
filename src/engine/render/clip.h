// Limits of what is drawn, for everything that follows until they are taken away.
#pragma once

#include "engine/math/shapes.h"

// Only inside a rectangle, in pixels of the target from its lower left corner.
void SetClip(const Rect& area);
void ClearClip();

enum class StencilRule {
    Off,
    Draw,      // only where the stencil holds the value
    Raise,     // draws, and where it does, the stencil grows by one; only where it holds the value
    Lower,     // the way back
    Mark,      // where something stands before what is drawn, the stencil takes the value
    Unmark,    // the same with 0
};
void SetStencil(StencilRule rule, int value = 0);
