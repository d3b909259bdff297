#pragma once

#include "ui/settings/settings_page.h"

class Button;
class GraphicsTierMatrix_SO;
class SettingsStepper;
class SettingsToggleSliderRow;

// Five presets, or single choices: these are "custom" unless they happen to equal a preset. The page only edits the settings;
// GameSettingsManager_Global applies them.
class SettingsGraphicsSubViewManager : public SettingsPage {
public:
    using Row = Ref<SettingsToggleSliderRow>;

    Ref<SettingsStepper> preset, fps, colorVision;
    Row resolutionRow, textureQualityRow, renderDistanceRow, brightnessRow;  // only sliders
    Row upscalerRow, shadowsRow, motionBlurRow, reflectionsRow, mirrorRow;
    Row postMasterRow, bloomRow, lensFlareRow, antiAliasingRow;  // the first is over the others
    Row thermalAutoRow, fullScreenRow;                           // no part of presets
    Ref<Button> resetButton;
    std::string resetMessageTerm = "SETTINGS/RESET GRAPHICS MESSAGE";

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    static List<int> FpsOptions(int panelHz);

private:
    std::array<Row, 13> PresetRows() const;
    std::array<Row, 3> PostChildren() const { return {bloomRow, lensFlareRow, antiAliasingRow}; }
    void Listen(const Row& row, Handler<SettingsToggleSliderRow&> onChanged);

    void SettingsToUI();
    void UIToSettings() const;
    void ShowFullScreen();
    void ShowTexts();
    void DetectPreset();
    int DetermineBaseQualityLevel() const;
    void SaveAndApply();

    void OnRowChanged(SettingsToggleSliderRow& row);
    void SwitchPostChildren(bool on);
    void OnControlChanged();
    void StepPreset(int step);
    void ApplyPreset(int index);
    void StepColorVision(int step);
    int FpsIndexOf(int wanted) const;  // of 60 when it is not offered
    void ApplyFPS(int index);
    void ApplyThermalAuto(bool on);
    void OnReset();
    void ResetToDefaults();

    Ref<GraphicsTierMatrix_SO> matrix;
    List<int> fpsOptions;
    std::optional<int> currentPresetIndex;             // none: custom
    std::optional<std::array<bool, 3>> savedChildOn;  // as they were when the master row was switched off
    List<Row> boundRows;
};
