/*
 * Moves idle loading bars along one shared value, and switches listed components on and off with
 * their screen.
 */
#include "ui/framework/widgets/small_widgets.h"

#include "engine/ui/label.h"
#include "engine/ui/picture.h"

DESCRIBE(LoadingBar) {
    FIELD(fill);
    FIELD(percentText).MayBeEmpty();
    FIELD(idleFill);
    FIELD(idleDuration);
}
DESCRIBE(NonDrawingGraphic) {}
DESCRIBE(ViewComponentDisabler) { FIELD(_components); }

void LoadingBar::OnEnable() {
    if (!idleFill) return;
    if (percentText) percentText->object->SetActive(false);
    fill->SetFillAmount(sharedIdle);
}

void LoadingBar::Update() {
    // The exponential makes the pace independent of the frame rate. With 1.5 s, 3 s close about 63
    // % of the gap, so 0 becomes about 0.6.
    sharedIdle = Lerp(sharedIdle, IdleCap, 1 - std::exp(-Time::UnscaledDelta() / (2 * idleDuration)));
    fill->SetFillAmount(sharedIdle);
}

void ViewComponentDisabler::OnEnableInit() {
    ElementBase::OnEnableInit();
    for (const Ref<Component>& component : _components) component->SetEnabled(true);
}

void ViewComponentDisabler::OnDisableInit() {
    ElementBase::OnDisableInit();
    for (const Ref<Component>& component : _components) component->SetEnabled(false);
}
