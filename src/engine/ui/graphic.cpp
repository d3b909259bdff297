#include "engine/ui/graphic.h"

#include "engine/render/material.h"
#include "engine/ui/canvas.h"

DESCRIBE(Graphic) {
    Property("color", &Graphic::GetColor, &Graphic::SetColor);
    Property("material", &Graphic::GetMaterial, &Graphic::SetMaterial).MayBeEmpty();
    Field("raycastTarget", &Graphic::raycastTarget);
    Field("maskable", &Graphic::maskable);
}
DESCRIBE(NonDrawing) {}

Graphic::Graphic() {
    if (auto rect = dynamic_cast<RectTransform*>(transform)) Canvas::TreeChanged(*rect);
    else throw std::logic_error(object->name + " has no place on the screen: its object needs a \"rect\"");
}

void Graphic::SetColor(Color next) { Change(color, next); }
void Graphic::SetMaterial(const Ref<Material>& next) { Change(material, next); }
