/*
 * Ties toggles to screen elements in two ways: a button that can draw in its check when switched
 * on, and a switch that slides its handle. Both bases look for the toggle on their own object if
 * none is set, and pass its changes to OnValueChanged. The button subscribes once, the switch at
 * each enabling until it is disabled.
 */
#include "ui/framework/widgets/toggle_buttons.h"

#include "engine/tween/ease.h"
#include "engine/tween/shorthands.h"
#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui_tweens.h"

DESCRIBE(ToggleButton_Base) {
    FIELD(toggle).MayBeEmpty();
    FIELD(text).MayBeEmpty();
}
DESCRIBE(ToggleButton) {
    FIELD(drawSelectionOnSelect);
    FIELD(selectionDrawDuration);
}
DESCRIBE(ToggleChanging_Base) {
    FIELD(_toggle).MayBeEmpty();
    FIELD(handleRectTransform).MayBeEmpty();
}
DESCRIBE(ToggleChangingGeneric) { FIELD(animate); }

const Ref<Toggle>& ToggleButton_Base::Toggle() {
    if (!toggle) toggle = Get<::Toggle>();
    return toggle;
}

void ToggleButton_Base::FirstInit() {
    ElementBase::FirstInit();
    // Silent, and ahead of the subscription, so this reset does not reach OnValueChanged. The call
    // to Toggle() also fills the field that the next line uses directly.
    Toggle()->SetOnSilently(false);
    toggle->OnChanged += Bind<&ToggleButton_Base::OnValueChanged>(this);
}

void ToggleButton::OnEnableInit() {
    ToggleButton_Base::OnEnableInit();
    // A draw that was cut off by disabling would otherwise leave the check half filled.
    if (drawSelectionOnSelect) SetSelectionFill(1);
}

void ToggleButton::OnDisableInit() {
    ToggleButton_Base::OnDisableInit();
    if (selectionDrawTween) selectionDrawTween->Kill();
}

void ToggleButton::OnValueChanged(bool on) {
    if (on && drawSelectionOnSelect) PlaySelectionDraw();
}

void ToggleButton::SetSelectionFill(float amount) {
    // A running draw would write over the new amount.
    if (selectionDrawTween) selectionDrawTween->Kill();
    if (Ref<Picture> check = toggle->check.As<Picture>()) check->SetFillAmount(amount);
}

void ToggleButton::PlaySelectionDraw() {
    SetSelectionFill(0);
    if (Ref<Picture> check = toggle->check.As<Picture>())
        selectionDrawTween = TweenFill(check, 1, selectionDrawDuration)->SetEase(Ease::OutCubic)->SetUnscaled();
}

const Ref<Toggle>& ToggleChanging_Base::Toggle() {
    if (!_toggle) _toggle = Get<::Toggle>();
    return _toggle;
}

void ToggleChanging_Base::OnEnableInit() {
    ElementBase::OnEnableInit();
    Toggle()->OnChanged += Bind<&ToggleChanging_Base::OnValueChanged>(this);
}

void ToggleChanging_Base::OnDisableInit() {
    ElementBase::OnDisableInit();
    Toggle()->OnChanged -= Bind<&ToggleChanging_Base::OnValueChanged>(this);
}

void ToggleChanging_Base::SetHandlePosition(bool on, bool animate) {
    if (!handleRectTransform) return;
    KillTweens(handleRectTransform);
    // With the default of 10.5 the handle goes to 10.5 for on and to -10.5 for off. Without
    // animation the same tween is completed at once.
    Ref<Tween> slide = TweenAnchoredX(handleRectTransform, on ? handlePosXOn() : -handlePosXOn(), 0.2f)->SetUnscaled();
    if (!animate) slide->Complete();
}

void ToggleChangingGeneric::OnEnableInit() {
    ToggleChanging_Base::OnEnableInit();
    // Changes made while this was disabled were not heard, so the handle is placed anew.
    SetHandlePosition(Toggle()->IsOn(), animate);
}
