#pragma once

#include "foundation/types/races.h"
#include "foundation/types/settings.h"
#include "ui/settings/settings_page.h"

class Button;
class InRaceCamRigCameraSwitcher;
class Label;
class RaceCameraModeSet_SO;
class SettingsStepper;
class Slider;

// Six values for each race camera, on one slider. In a race the camera follows at once.
class SettingsCameraSubViewManager : public SettingsPage {
public:
    Ref<ToggleGroup> parameterToggleGroup;
    List<RaceCameraTuningParameter> cameraParameterToggles;
    float unsupportedParameterAlpha = 0.5f;
    Ref<RaceCameraModeSet_SO> configurableModeSet;
    OrderedMap<RaceCameraMode, std::string> modeLabels;  // keys of texts
    Ref<SettingsStepper> mode;
    Ref<Slider> valueSlider;
    Ref<Label> valueText;
    Ref<Button> resetValueButton, resetAllButton;
    Ref<Button> saveButton;  // races begin with the camera that is shown

    void OnEnableInit() override;

private:
    static Ref<InRaceCamRigCameraSwitcher> LiveSwitcher();  // empty outside a race
    RaceCameraMode ResolveInitialMode() const;
    RaceCameraTuningParameter ResolveFirstSupportedParameter() const;
    bool IsParameterSupported(RaceCameraTuningParameter parameter) const;

    void PopulateUI();
    std::string ModeLabel() const;
    void RefreshValue();
    void ApplyLive(bool allModes) const;

    void OnParameterChosen(RaceCameraTuningParameter parameter);
    void CycleMode(int direction);
    void OnSliderChanged(float normalized);
    void OnResetValue();
    void OnResetAll();
    void OnSave();

    RaceCameraMode selectedMode = RaceCameraMode::ChaseFar;
    RaceCameraTuningParameter selectedParameter = RaceCameraTuningParameter::Height;
};
