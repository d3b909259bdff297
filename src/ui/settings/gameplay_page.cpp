#include "ui/settings/gameplay_page.h"

#include "engine/ui/canvas_group.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/events/race_flow.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/settings_variables_holder.h"
#include "ui/settings/settings_rows.h"

using GameplayPage = SettingsGamePlaySubViewManager;
using namespace Quenbrel;

DESCRIBE(SettingsGamePlaySubViewManager) {
    FIELD(speedUnitToggleGroup);
    FIELD(controlsToggleGroup);
    FIELD(controlToggles);
    FIELD(gasToggleGroup);
    FIELD(lockedGasToggleAlpha);
    FIELD(vibrationToggleGroup);
    FIELD(laneAssistToggleGroup);
    FIELD(steeringWeight);
}

namespace {
constexpr std::array kIsKmh = {true, false}, kOffOn = {false, true};
constexpr std::array kGasModes = {CarControlType::AUTO_GAS, CarControlType::MANUEL};
constexpr std::array kSteeringWeightOrder = {SteeringWeight::Light, SteeringWeight::Medium, SteeringWeight::Heavy};
constexpr std::array kSteeringWeightTerms = {"SETTINGS/LIGHT", "SETTINGS/MEDIUM", "SETTINGS/HEAVY"};
}  // namespace

void GameplayPage::OnEnableInit() {
    SettingsPage::OnEnableInit();
    PopulateUI();
    OnChoice(*speedUnitToggleGroup, kIsKmh, &GameplayPage::OnSpeedUnitChanged);
    OnChoice(*controlsToggleGroup, controlToggles, &GameplayPage::OnControlsChanged);
    OnChoice(*gasToggleGroup, kGasModes, &GameplayPage::OnGasChanged);
    OnChoice(*vibrationToggleGroup, kOffOn, &GameplayPage::OnVibrationChanged);
    OnChoice(*laneAssistToggleGroup, kOffOn, &GameplayPage::OnLaneAssistChanged);
    steeringWeight->Listen(subscriptions, [this](int step) { StepSteeringWeight(step); });
}

void GameplayPage::PopulateUI() {
    SetActiveToggle(*speedUnitToggleGroup, kIsKmh, Settings().isKMH->Value);
    SetActiveToggle(*controlsToggleGroup, controlToggles, Settings().carControlSettings->controlSettingType);
    ShowGas();
    SetActiveToggle(*vibrationToggleGroup, kOffOn, Settings().isVibrationOn->Value);
    SetActiveToggle(*laneAssistToggleGroup, kOffOn, Settings().isLaneAssistOn->Value);
    UpdateSteeringWeightText();
}

void GameplayPage::ShowGas() {
    const CarControlSettings& controls = *Settings().carControlSettings;
    SetActiveToggle(*gasToggleGroup, kGasModes, controls.SelectedCarControlType());
    const bool locked = CarControlSettings::RequiresAutoGas(controls.controlSettingType);
    const Ref<Toggle> manual = TogglesOf(*gasToggleGroup).back();
    manual->SetInteractable(!locked);
    if (const auto fader = manual->Get<CanvasGroup>()) fader->SetAlpha(locked ? lockedGasToggleAlpha : 1);
}

bool GameplayPage::Store(bool& setting, bool value) {
    if (std::exchange(setting, value) == value) return false;
    Save();
    return true;
}

void GameplayPage::OnSpeedUnitChanged(bool isKmh) {
    if (Store(Settings().isKMH->Value, isKmh)) Common::EventManager::KMHChanged(isKmh);
}

void GameplayPage::OnVibrationChanged(bool on) {
    if (Store(Settings().isVibrationOn->Value, on)) Common::EventManager::VibrationChanged(on);
}

void GameplayPage::OnLaneAssistChanged(bool on) {
    if (Store(Settings().isLaneAssistOn->Value, on)) Common::EventManager::LaneAssistChanged(on);
}

void GameplayPage::OnControlsChanged(CarControlSettingType type) {
    const Ref<CarControlSettings>& controls = Settings().carControlSettings;
    if (std::exchange(controls->controlSettingType, type) == type) return;
    Save();
    CarSystem::EventManager::CarControlSettingsChanged(controls);
    InGameSystem::Events::EventManager::CarControlSettingTypeChanged(type);
    ShowGas();
}

void GameplayPage::OnGasChanged(CarControlType gas) {
    const Ref<CarControlSettings>& controls = Settings().carControlSettings;
    if (!CarControlSettings::RequiresAutoGas(controls->controlSettingType) && gas != controls->SelectedCarControlType()) {
        controls->SetGasControlForCurrentType(gas);
        Save();
        CarSystem::EventManager::CarControlSettingsChanged(controls);
    }
    ShowGas();  // a choice that was refused springs back
}

int GameplayPage::SteeringWeightIndex() {
    const auto found = std::ranges::find(kSteeringWeightOrder, Settings().SteeringWeight());
    return found == kSteeringWeightOrder.end() ? 0 : static_cast<int>(found - kSteeringWeightOrder.begin());
}

void GameplayPage::StepSteeringWeight(int step) {
    const int index = SettingsStepper::Stepped(SteeringWeightIndex(), step, kSteeringWeightOrder.size());
    Settings().steeringWeight = kSteeringWeightOrder[index];
    UpdateSteeringWeightText();
    Save();
    Common::EventManager::SteeringWeightChanged(Settings().steeringWeight);
}

void GameplayPage::UpdateSteeringWeightText() {
    steeringWeight->Show(LocalizationHelper::GetTranslation(kSteeringWeightTerms[SteeringWeightIndex()]));
}
