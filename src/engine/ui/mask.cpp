/*
 * Tells the canvas of a changed tree whenever a mask goes on or off.
 */
#include "engine/ui/mask.h"

#include "engine/ui/canvas.h"

DESCRIBE(Mask) {
    FIELD(radius);
    FIELD(insets);
    FIELD(softness);
}

void Mask::OnEnable() { Canvas::TreeChanged(Place()); }
void Mask::OnDisable() { Canvas::TreeChanged(Place()); }
