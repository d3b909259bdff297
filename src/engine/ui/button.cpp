#include "engine/ui/button.h"

#include "engine/time/clock.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/interface_sound.h"

DESCRIBE(Button) {
    Field("button", &Button::id);
    FIELD(sound);
    FIELD(allowMultipleClicks);
    Field("onClick", &Button::OnClick);
    Operation("Click", &Button::Click);
}

namespace {
constexpr double kPause = 0.15;  // seconds: a finger that trembles buys nothing twice
}

Event<Button&> Button::OnAnyClick;

void Button::Click() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    if (!id.Empty() && !allowMultipleClicks && Time::UnscaledNow() < lastClick + kPause) return;
    lastClick = Time::UnscaledNow();
    const ButtonMessage message{id, this};  // its listeners may end the button
    InterfaceSounds::Play(sound);
    OnAnyClick(*this);
    OnClick();
    ButtonMessage::Send(message);
}
void Button::OnPointerClick(PointerEvent&) { Click(); }
void Button::OnSubmit() { Click(); }
