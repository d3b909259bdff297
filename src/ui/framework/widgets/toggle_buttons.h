// Toggles as elements of a screen.
#pragma once

#include "ui/framework/core/element_base.h"

class Label;
class RectTransform;
class Toggle;
class Tween;

// One of several choices. It begins switched off.
class ToggleButton_Base : public ElementBase {
public:
    Ref<::Toggle> toggle;  // empty: that of its own object
    Ref<Label> text;

    const Ref<::Toggle>& Toggle();
    void FirstInit() override;
    virtual void OnValueChanged(bool on) = 0;
};

class ToggleButton : public ToggleButton_Base {
public:
    bool drawSelectionOnSelect = false;  // the toggle's check, a filled picture, is drawn in
    float selectionDrawDuration = 0.4f;  // s

    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnValueChanged(bool on) override;

private:
    void SetSelectionFill(float amount);
    void PlaySelectionDraw();
    Ref<Tween> selectionDrawTween;
};

// A switch whose handle slides to either side of its middle.
class ToggleChanging_Base : public ElementBase {
public:
    Ref<::Toggle> _toggle;  // empty: that of its own object
    Ref<RectTransform> handleRectTransform;

    const Ref<::Toggle>& Toggle();
    void OnEnableInit() override;
    void OnDisableInit() override;
    virtual float handlePosXOn() const { return 10.5f; }  // units
    virtual void OnValueChanged(bool on) = 0;
    void SetHandlePosition(bool on, bool animate);
};

class ToggleChangingGeneric : public ToggleChanging_Base {
public:
    bool animate = false;

    void OnEnableInit() override;
    void OnValueChanged(bool on) override { SetHandlePosition(on, animate); }
};
