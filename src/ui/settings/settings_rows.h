// The rows that pages of the settings are made of. They only tell what the player did; their page says what they show.
#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class Button;
class CanvasGroup;
class Label;
class Slider;
class Toggle;

// On or off, and how much. Each control may be missing.
class SettingsToggleSliderRow : public Component {
public:
    Ref<Toggle> onToggle, offToggle;
    Ref<Slider> slider;  // the graphics below its child "Ticks" light up to its step
    Ref<Label> valueText;
    Ref<CanvasGroup> sliderGroup;
    Color tickActiveColor = {0.698f, 0.996f, 0, 1}, tickInactiveColor = {1, 1, 1, 1}, disabledColor = {1, 1, 1, 0.25f};

    Event<SettingsToggleSliderRow&> Changed;  // by the player, while it is bound

    bool IsOn() const { return isOn; }
    bool HasSlider() const { return static_cast<bool>(slider); }
    int Value() const;  // the slider's step; 0 without one

    void Bind();
    void Unbind();
    void SetWithoutNotify(bool on, int sliderValue);
    void Refresh();

private:
    void OnToggled(bool chosen, bool means);
    void PaintTicks();

    bool isOn = false, bound = false;
    std::optional<Color> valueDefaultColor;
    Subscriptions subscriptions{this};
};

// One of a list, between two arrows.
class SettingsStepper : public Component {
public:
    Ref<Button> left, right;
    Ref<Label> valueText;

    void Listen(Subscriptions& subscriptions, const std::function<void(int)>& step) const;  // by -1 or 1
    void Show(std::string text) const;

    // Round and round.
    static int Stepped(int index, int step, size_t count) {
        return (index + step + static_cast<int>(count)) % static_cast<int>(count);
    }
};
