#include "ui/race/controls/floating_brake_pedal.h"

#include "engine/ui/button.h"
#include "engine/ui/graphic.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"

DESCRIBE(FloatingBrakePedal) {
    FIELD(pedal);
    FIELD(button);
    FIELD(floatingControlSettings);
}

void FloatingBrakePedal::Awake() {
    defaultPedalPosition = pedal->Place().AnchoredPosition();
    defaultTints = button->tints;
}

void FloatingBrakePedal::OnEnable() {
    subscriptions.Add(CarHub::OnCarControlSettingsChanged, Bind<&FloatingBrakePedal::OnCarControlSettingsChanged>(this));
    pressCount = 0;
    OnCarControlSettingsChanged(GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->carControlSettings);
}

void FloatingBrakePedal::OnDisable() { subscriptions.Clear(); }
void FloatingBrakePedal::OnCarControlSettingsChanged(Ref<CarControlSettings> settings) {
    SetFloating(settings->controlSettingType);
}

void FloatingBrakePedal::SetFloating(CarControlSettingType controlSettingType) {
    isFloating = floatingControlSettings.Contains(controlSettingType);
    button->tints = defaultTints && !isFloating;
    if (isFloating) pedal->SetTint(Color::White());
    pedal->Place().SetAnchoredPosition(defaultPedalPosition);
    pedal->object->SetActive(!isFloating || pressCount > 0);
}

void FloatingBrakePedal::OnPointerDown(PointerEvent& event) {
    if (++pressCount > 1 || !isFloating) return;
    const Vector2 touch = Place().FromScreen(event.position);
    pedal->transform->SetLocalPosition({touch.x, touch.y, 0});
    pedal->object->SetActive(true);
}

void FloatingBrakePedal::OnPointerUp(PointerEvent&) {
    pressCount = std::max(pressCount - 1, 0);
    if (pressCount == 0 && isFloating) pedal->object->SetActive(false);
}
