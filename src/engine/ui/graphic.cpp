/*
 * Makes a graphic's settings known by name and passes color and material through Change, so that
 * setting an equal value builds no new mesh.
 */
#include "engine/ui/graphic.h"

#include "engine/render/material.h"
#include "engine/ui/canvas.h"

DESCRIBE(Graphic) {
    Property("color", &Graphic::GetColor, &Graphic::SetColor);
    Property("material", &Graphic::GetMaterial, &Graphic::SetMaterial).MayBeEmpty();
    FIELD(raycastTarget);
    FIELD(maskable);
}
DESCRIBE(NonDrawing) {}

Graphic::Graphic() { Canvas::TreeChanged(Place()); }

void Graphic::SetColor(Color next) { Change(color, next); }
void Graphic::SetMaterial(const Ref<Material>& next) { Change(material, next); }
