/*
 * Plays a sound for the control on the same object. Clicks and submits are answered directly,
 * while the slider and toggle parts listen to the control's change event and let it through only
 * when the pointer or the focus accounts for it. Handlers are added on enabling and removed on
 * disabling.
 */
#include "ui/framework/widgets/control_sounds.h"

#include "engine/ui/focus.h"
#include "engine/ui/selectable.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "foundation/sounds/audio_player_ui.h"

DESCRIBE(UiClickSound) { FIELD(sound); }
DESCRIBE(UiSliderSound) {
    FIELD(sound);
    FIELD(steps);
    FIELD(minInterval);
}
DESCRIBE(UiToggleSound) {
    FIELD(onSound);
    FIELD(offSound);
}

void UiClickSound::OnEnable() { subscriptions.Add(Focus::OnSubmit, Bind<&UiClickSound::OnSubmit>(this)); }
void UiClickSound::OnDisable() { subscriptions.Clear(); }

void UiClickSound::OnSubmit(Selectable& control) {
    // The event is shared by all controls, so others are filtered out here.
    if (control.object == object) AudioPlayerUI_SO::Instance()->Play(sound);
}

void UiClickSound::OnPointerDown(PointerEvent&) {
    const Ref<Selectable> selectable = Get<Selectable>();
    // Remembered at the press, so a control that gets disabled before the click arrives still
    // sounds. Without a Selectable it counts as interactable.
    wasInteractableOnPress = !selectable || selectable->IsInteractable();
}

void UiClickSound::OnPointerClick(PointerEvent&) {
    if (wasInteractableOnPress) AudioPlayerUI_SO::Instance()->Play(sound);
}

void UiSliderSound::OnEnable() {
    slider = Get<Slider>();
    slider->OnChanged += Bind<&UiSliderSound::OnValueChanged>(this);
}

void UiSliderSound::OnDisable() {
    if (slider) slider->OnChanged -= Bind<&UiSliderSound::OnValueChanged>(this);
    pressed = false;
}

void UiSliderSound::OnPointerDown(PointerEvent&) {
    pressed = true;
    lastStep = StepOf(slider->Value());
}

// With a range of 0 to 1 and 10 steps, 0.34 gives step 3 and 0.36 gives step 4. An empty range
// gives 0 instead of dividing by zero.
int UiSliderSound::StepOf(float value) const {
    if (slider->WholeNumbers()) return RoundToInt(value);
    const float range = slider->Most() - slider->Least();
    return range > 0 ? RoundToInt((value - slider->Least()) / range * static_cast<float>(steps)) : 0;
}

void UiSliderSound::OnValueChanged(float value) {
    const int step = StepOf(value);
    // Under focus each change ticks; under the pointer only a new step does. The new step is
    // stored even if the interval then mutes it.
    const bool ticks = Focus::IsBeingWorked(*slider) || (pressed && std::exchange(lastStep, step) != step);
    if (!ticks || Time::UnscaledNow() < nextPlayTime) return;
    nextPlayTime = Time::UnscaledNow() + minInterval;
    AudioPlayerUI_SO::Instance()->Play(sound);
}

void UiToggleSound::OnEnable() {
    toggle = Get<Toggle>();
    toggle->OnChanged += Bind<&UiToggleSound::OnValueChanged>(this);
}

void UiToggleSound::OnDisable() {
    if (toggle) toggle->OnChanged -= Bind<&UiToggleSound::OnValueChanged>(this);
    pressed = false;
}

void UiToggleSound::OnPointerUp(PointerEvent&) {
    pressed = false;
    releaseFrame = Time::Frame();
}

void UiToggleSound::OnValueChanged(bool on) {
    const UiSound sound = on ? onSound : offSound;
    // The release clears pressed, so a flip later in the same frame is recognised by its frame
    // number.
    const bool byPlayer = pressed || releaseFrame == Time::Frame() || Focus::IsBeingWorked(*toggle);
    if (byPlayer && sound != UiSound::None) AudioPlayerUI_SO::Instance()->Play(sound);
}
