#include "engine/ui/mask.h"

#include "engine/ui/canvas.h"

DESCRIBE(Mask) {
    Field("radius", &Mask::radius);
    Field("insets", &Mask::insets);
    Field("softness", &Mask::softness);
}

void Mask::OnEnable() { Canvas::TreeChanged(Place()); }
void Mask::OnDisable() { Canvas::TreeChanged(Place()); }
