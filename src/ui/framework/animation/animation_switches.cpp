/*
 * Two small controls that tie a button or toggle to an animation. The first keeps its open or
 * closed state in the parity of clickCount, which outlives a disable; the second leaves its state
 * to the toggle.
 */
#include "ui/framework/animation/animation_switches.h"

#include "engine/ui/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "ui/framework/animation/tween_animation_base.h"

DESCRIBE(AnimationToggleWithButtonController) {
    FIELD(button);
    FIELD(tween);
}
DESCRIBE(ToggleSwitchController) {
    FIELD(toggle);
    FIELD(animatorController);
}

void AnimationToggleWithButtonController::OnEnableInit() {
    ElementBase::OnEnableInit();
    button->OnClick += Bind<&AnimationToggleWithButtonController::OnClick>(this);
    // An odd count means it was left open: at 3, OnClick plays the way out and makes it 4.
    if (clickCount % 2 == 1) OnClick();  // it begins closed, and the next click opens it
}

void AnimationToggleWithButtonController::OnDisableInit() {
    ElementBase::OnDisableInit();
    button->OnClick -= Bind<&AnimationToggleWithButtonController::OnClick>(this);
}

void AnimationToggleWithButtonController::OnClick() {
    if (clickCount++ % 2 == 0) tween->ComeInAnimation();
    else tween->GoAnimation();
}

bool ToggleSwitchController::isOn() const { return toggle->IsOn(); }

void ToggleSwitchController::SetToggle(bool value, std::string_view triggerName) {
    // Setting the value it already has must not fire the trigger again.
    if (isOn() == value) return;
    animatorController->SetTrigger(triggerName);
    toggle->SetOn(value);
}
