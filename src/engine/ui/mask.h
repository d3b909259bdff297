#pragma once

#include "engine/ui/rect_transform.h"

// Cuts everything below it to its rectangle, with round corners if it likes. Pointers hit nothing outside either.
// A mask within another one is cut by both; the round corners are those of the inner one.
class Mask final : public ScreenComponent {
public:
    float radius = 0;   // of the corners, in units of the canvas
    Edges insets;       // the cut lies so far inside
    float softness = 0; // units over which it fades

    void OnEnable();
    void OnDisable();
};
