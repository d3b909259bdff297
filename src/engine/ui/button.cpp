#include "engine/ui/button.h"

DESCRIBE(Button) {
    Field("onClick", &Button::OnClick);
    Operation("Click", &Button::Click);
}

Event<Button&> Button::OnAnyClick;

void Button::Click() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    OnAnyClick(*this);
    OnClick();
}
void Button::OnPointerClick(PointerEvent&) { Click(); }
void Button::OnSubmit() { Click(); }
