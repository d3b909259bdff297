#pragma once

#include "foundation/types/settings.h"
#include "ui/settings/settings_page.h"

class SettingsStepper;

// Units, controls and driving aids.
class SettingsGamePlaySubViewManager : public SettingsPage {
public:
    Ref<ToggleGroup> speedUnitToggleGroup;  // km/h, mph
    Ref<ToggleGroup> controlsToggleGroup;
    List<CarControlSettingType> controlToggles;
    Ref<ToggleGroup> gasToggleGroup;  // automatic, manual
    float lockedGasToggleAlpha = 0.4f;
    Ref<ToggleGroup> vibrationToggleGroup, laneAssistToggleGroup;  // off, on
    Ref<SettingsStepper> steeringWeight;

    void OnEnableInit() override;

private:
    void PopulateUI();
    void ShowGas();
    void UpdateSteeringWeightText();

    void OnSpeedUnitChanged(bool isKmh);
    void OnControlsChanged(CarControlSettingType type);
    void OnGasChanged(CarControlType gas);
    void OnVibrationChanged(bool on);
    void OnLaneAssistChanged(bool on);
    void StepSteeringWeight(int step);

    static bool Store(bool& setting, bool value);  // whether it was another one
    static int SteeringWeightIndex();
};
