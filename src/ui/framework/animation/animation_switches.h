// Controls that play an animation.
#pragma once

#include "ui/framework/core/element_base.h"

class Animator;
class Button;
class Toggle;
class TweenAnimationBase;

// One click brings something in, the next takes it away.
class AnimationToggleWithButtonController : public ElementBase {
public:
    Ref<Button> button;
    Ref<TweenAnimationBase> tween;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnClick();
    int clickCount = 0;
};

// A switch that an animator moves.
class ToggleSwitchController : public Component {
public:
    Ref<::Toggle> toggle;
    Ref<Animator> animatorController;

    const Ref<::Toggle>& Toggle() const { return toggle; }
    bool isOn() const;
    void SetToggle(bool value, std::string_view triggerName);
};
