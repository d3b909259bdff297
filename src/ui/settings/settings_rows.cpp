/*
 * Implements the rows of the settings pages: one with an on/off pair and a slider, and a stepper
 * with two arrows. Player input reaches the page through Changed or the step callback. The page
 * answers with SetWithoutNotify, Refresh or Show, which paint the controls without reporting back.
 */
#include "ui/settings/settings_rows.h"

#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

using SliderRow = SettingsToggleSliderRow;

DESCRIBE(SettingsToggleSliderRow) {
    FIELD(onToggle).MayBeEmpty();
    FIELD(offToggle).MayBeEmpty();
    FIELD(slider).MayBeEmpty();
    FIELD(valueText).MayBeEmpty();
    FIELD(sliderGroup).MayBeEmpty();
    FIELD(tickActiveColor);
    FIELD(tickInactiveColor);
    FIELD(disabledColor);
}
DESCRIBE(SettingsStepper) {
    FIELD(left);
    FIELD(right);
    FIELD(valueText);
}

int SliderRow::Value() const { return slider ? RoundToInt(slider->Value()) : 0; }

void SliderRow::Bind() {
    // A second Bind without an Unbind between does nothing, so a change is not reported twice.
    if (std::exchange(bound, true)) return;
    if (onToggle) subscriptions.Add(onToggle->OnChanged, [this](bool chosen) { OnToggled(chosen, true); });
    if (offToggle) subscriptions.Add(offToggle->OnChanged, [this](bool chosen) { OnToggled(chosen, false); });
    if (slider) subscriptions.Add(slider->OnChanged, [this](float) { Changed(*this); });
}

void SliderRow::Unbind() {
    bound = false;
    subscriptions.Clear();
}

void SliderRow::OnToggled(bool chosen, bool means) {
    // When on and off swap, both toggles may report; only the one switched on counts, so a swap
    // gives one Changed.
    if (!chosen) return;
    // Stored before the event, because listeners read IsOn. The row does not repaint itself here.
    isOn = means;
    Changed(*this);
}

void SliderRow::SetWithoutNotify(bool on, int sliderValue) {
    isOn = on;
    if (onToggle) onToggle->SetOnSilently(on);
    if (offToggle) offToggle->SetOnSilently(!on);
    if (slider) {
        // Whole steps are set before the value, so the value is taken as a step.
        slider->SetWholeNumbers(true);
        slider->Set(static_cast<float>(sliderValue), false);
    }
    Refresh();
}

void SliderRow::Refresh() {
    constexpr float kAlphaWhileOff = 0.4f;
    if (!slider) return;
    slider->SetInteractable(isOn);
    if (sliderGroup) {
        sliderGroup->SetAlpha(isOn ? 1 : kAlphaWhileOff);
        sliderGroup->SetInteractable(isOn);
        sliderGroup->SetBlocksRaycasts(isOn);
    }
    if (valueText) {
        // Remembered before the first tint; taken later, it could be the disabled colour.
        if (!valueDefaultColor) valueDefaultColor = valueText->GetColor();
        // Steps count from 0 but are shown from 1: step 2 reads "3".
        valueText->SetText(std::to_string(Value() + 1));
        valueText->SetColor(isOn ? *valueDefaultColor : disabledColor);
    }
    PaintTicks();
}

// One template serves sliders of any length: ticks beyond the last step are hidden.
void SliderRow::PaintTicks() {
    const Transform* ticks = slider->transform->Find("Ticks");
    if (!ticks) return;
    // With a slider from 0 to 4 standing at 2, steps is 4 and filled is 2: ticks 0 and 1 are lit,
    // 2 and 3 are inactive, and the rest are hidden.
    const int filled = RoundToInt(slider->Value() - slider->Least()), steps = RoundToInt(slider->Most() - slider->Least());
    int index = 0;
    for (const auto& tick : ticks->object->GetAllInChildren<Graphic>(true)) {
        tick->object->SetActive(index < steps);
        tick->SetColor(index >= filled ? tickInactiveColor : isOn ? tickActiveColor : disabledColor);
        ++index;
    }
}

void SettingsStepper::Listen(Subscriptions& subscriptions, const std::function<void(int)>& step) const {
    // Each handler keeps its own copy of step, so the caller's function object need not outlive
    // this call. The caller's subscriptions decide how long the arrows work.
    subscriptions.Add(left->OnClick, [step] { step(-1); });
    subscriptions.Add(right->OnClick, [step] { step(1); });
}

void SettingsStepper::Show(std::string text) const { valueText->SetText(std::move(text)); }
