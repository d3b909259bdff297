/*
 * Settles the control type from two pop-ups, one with toggles and one that shows the keys or the
 * pad. Both go through ApplyControlType as they begin to hide, which changes the shared settings,
 * asks for a save and tells the car and race listeners. The second also moves its flow graph to
 * the controller's view when a gamepad or joystick is present.
 */
#include "ui/tutorial/pop_ups/car_control_pop_ups.h"

#include "engine/input/device.h"
#include "engine/ui/toggle.h"
#include "engine/ui/views/flow_graph.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(TutorialPopup_CustomTemplate_SelectCarControl::Choice) {
    FIELD(toggle);
    FIELD(type);
}
DESCRIBE(TutorialPopup_CustomTemplate_SelectCarControl) {
    FIELD(carControlSettingToggles);
    FIELD(toggleGroup);
}
DESCRIBE(TutorialPopup_CustomTemplate_StandaloneCarControl) { FIELD(graphController); }

namespace {

const Ref<CarControlSettings>& PlayersControls() {
    return GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->carControlSettings;
}

// The settings change before the two events go out, so a listener that reads them back already
// finds the new type.
void ApplyControlType(CarControlSettingType type) {
    PlayersControls()->SetCarControlSettingType(type);
    GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
    CarHub::CarControlSettingsChanged(PlayersControls());
    RaceHub::CarControlSettingTypeChanged(type);
}

}  // namespace

void TutorialPopup_CustomTemplate_SelectCarControl::OnDisableInit() {
    TutorialPopup_CustomTemplate::OnDisableInit();
    for (const auto& [toggle, type] : carControlSettingToggles) {
        if (!toggle || toggle.Get() != toggleGroup->Active()) continue;
        // Choosing the type already in force saves nothing and raises no events, but the choice is
        // still logged below.
        if (type != PlayersControls()->controlSettingType) ApplyControlType(type);
        if (const auto analytics = AnalyticsManager::Instance()) analytics->LogTutorialSelectedControlType(type);
    }
}

bool TutorialPopup_CustomTemplate_StandaloneCarControl::IsAnyControllerConnected() {
    return InputDevices::Current("Gamepad") || InputDevices::Current("Joystick");
}

void TutorialPopup_CustomTemplate_StandaloneCarControl::OnEnableInit() {
    TutorialPopup_CustomTemplate::OnEnableInit();
    if (IsAnyControllerConnected()) StartRoutine(ToggleControllerView());
}

Routine TutorialPopup_CustomTemplate_StandaloneCarControl::ToggleControllerView() {
    co_await NextFrame();  // the flow begins with the pop-up's first frame
    co_await NextFrame();
    graphController->graph->Activate(graphController->graph->Find("Controller"));
}

void TutorialPopup_CustomTemplate_StandaloneCarControl::OnDisableInit() {
    TutorialPopup_CustomTemplate::OnDisableInit();
    // Applied without a comparison, so the save and both events follow even if KEYBOARD was set
    // before, and also when the controller's view was shown.
    ApplyControlType(CarControlSettingType::KEYBOARD);
}
