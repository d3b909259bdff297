// Sounds of the control beside them. What the player does is heard, by pointer, keys or pad; never what code changes.
#pragma once

#include "engine/ui/pointer_event.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/sounds.h"

class Selectable;
class Slider;
class Toggle;

class UiClickSound : public Component, public PointerDownHandler, public PointerClickHandler {
public:
    UiSound sound = UiSound::ButtonClick01;

    void OnEnable();
    void OnDisable();
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    void OnSubmit(Selectable& control);

    bool wasInteractableOnPress = true;
    Subscriptions subscriptions{this};
};

// Ticks at each step.
class UiSliderSound : public Component, public PointerDownHandler, public PointerUpHandler {
public:
    UiSound sound = UiSound::SliderSnap;
    int steps = 10;             // of a slider that is not one of whole numbers
    float minInterval = 0.05f;  // s

    void OnEnable();
    void OnDisable();
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override { pressed = false; }

private:
    int StepOf(float value) const;
    void OnValueChanged(float value);

    Ref<Slider> slider;
    bool pressed = false;
    int lastStep = 0;
    double nextPlayTime = 0;
};

class UiToggleSound : public Component, public PointerDownHandler, public PointerUpHandler {
public:
    UiSound onSound = UiSound::ToggleOn, offSound = UiSound::ToggleOff;

    void OnEnable();
    void OnDisable();
    void OnPointerDown(PointerEvent&) override { pressed = true; }
    void OnPointerUp(PointerEvent& event) override;

private:
    void OnValueChanged(bool on);

    Ref<Toggle> toggle;
    bool pressed = false;
    int releaseFrame = -1;  // a toggle flips when it is let go
};
