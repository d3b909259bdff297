#include "engine/ui/mask.h"

#include "engine/ui/canvas.h"

DESCRIBE(Mask) {
    Field("radius", &Mask::radius);
    Field("insets", &Mask::insets);
    Field("softness", &Mask::softness);
}

void Mask::OnEnable() { Canvas::TreeChanged(*static_cast<RectTransform*>(transform)); }
void Mask::OnDisable() { Canvas::TreeChanged(*static_cast<RectTransform*>(transform)); }
