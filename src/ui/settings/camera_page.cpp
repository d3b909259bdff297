#include "ui/settings/camera_page.h"

#include "engine/core/log.h"
#include "engine/text/format.h"
#include "engine/text/translations.h"
#include "engine/text/utf8.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/slider.h"
#include "foundation/holders/settings_variables_holder.h"
#include "presentation/race_cameras/rig/cam_rig_manager.h"
#include "presentation/race_cameras/rig/camera_mode_set.h"
#include "presentation/race_cameras/rig/camera_switcher.h"
#include "presentation/race_cameras/rig/camera_tuning_applier.h"
#include "race/core/reference_manager_racing_system.h"
#include "ui/settings/settings_rows.h"

using CameraPage = SettingsCameraSubViewManager;

DESCRIBE(SettingsCameraSubViewManager) {
    FIELD(parameterToggleGroup);
    FIELD(cameraParameterToggles);
    FIELD(unsupportedParameterAlpha);
    FIELD(configurableModeSet);
    FIELD(modeLabels);
    FIELD(mode);
    FIELD(valueSlider);
    FIELD(valueText);
    FIELD(resetValueButton);
    FIELD(resetAllButton);
    FIELD(saveButton);
}

void CameraPage::OnEnableInit() {
    SettingsPage::OnEnableInit();
    selectedMode = ResolveInitialMode();
    PopulateUI();
    OnChoice(*parameterToggleGroup, cameraParameterToggles, &CameraPage::OnParameterChosen);
    mode->Listen(subscriptions, [this](int direction) { CycleMode(direction); });
    subscriptions.Add(valueSlider->OnChanged, Bind<&CameraPage::OnSliderChanged>(this));
    subscriptions.Add(resetValueButton->OnClick, Bind<&CameraPage::OnResetValue>(this));
    subscriptions.Add(resetAllButton->OnClick, Bind<&CameraPage::OnResetAll>(this));
    subscriptions.Add(saveButton->OnClick, Bind<&CameraPage::OnSave>(this));
}

Ref<InRaceCamRigCameraSwitcher> CameraPage::LiveSwitcher() {
    const auto race = ReferenceManager_RacingSystem::Instance();
    if (!race || !race->camRigManager) return {};
    const auto& switcher = race->camRigManager->PlayerSwitcher();
    return switcher && switcher->tuningApplier ? switcher : nullptr;
}

RaceCameraMode CameraPage::ResolveInitialMode() const {
    if (const auto live = LiveSwitcher()) return live->ActiveMode();
    const auto preferred = static_cast<RaceCameraMode>(Settings().PreferredRaceCameraModeValue());
    return configurableModeSet->Contains(preferred) ? preferred : configurableModeSet->defaultMode;
}

bool CameraPage::IsParameterSupported(RaceCameraTuningParameter parameter) const {
    const auto live = LiveSwitcher();
    return !live || live->tuningApplier->IsParameterSupported(selectedMode, parameter);
}

RaceCameraTuningParameter CameraPage::ResolveFirstSupportedParameter() const {
    if (IsParameterSupported(selectedParameter)) return selectedParameter;
    for (const RaceCameraTuningParameter parameter : cameraParameterToggles)
        if (IsParameterSupported(parameter)) return parameter;
    return RaceCameraTuningParameter::Fov;
}

// --- What is shown ---

void CameraPage::PopulateUI() {
    selectedParameter = ResolveFirstSupportedParameter();
    const List<Ref<Toggle>> toggles = TogglesOf(*parameterToggleGroup);
    for (size_t i = 0; i < toggles.size(); ++i) {
        const bool supported = IsParameterSupported(cameraParameterToggles[i]);
        toggles[i]->SetInteractable(supported);
        toggles[i]->SetOnSilently(supported && cameraParameterToggles[i] == selectedParameter);
        toggles[i]->Get<CanvasGroup>()->SetAlpha(supported ? 1 : unsupportedParameterAlpha);
    }
    mode->Show(ModeLabel());
    RefreshValue();

    const bool isPreferred = Settings().PreferredRaceCameraModeValue() == static_cast<int>(selectedMode);
    saveButton->GetInChildren<LocalizedText>(true)->SetTerm(isPreferred ? "SETTINGS/CAMERA SAVED" : "SETTINGS/CAMERA SAVE");
}

std::string CameraPage::ModeLabel() const {
    const std::string* term = modeLabels.Find(selectedMode);
    if (!term || term->empty()) {
        LogError(Format("{0}: {1} modu icin modeLabels listesinde term tanimlanmamis.", object->name, selectedMode));
        return ToUpper(ToText(selectedMode));
    }
    if (std::string text = Translations::Of(*term); !text.empty()) return text;
    LogError(Format("{0}: '{1}' term'i {2} icinde yok. Etiket ham term metnine dusuruldu.", object->name, *term,
                    Translations::Language()));
    return *term;
}

void CameraPage::RefreshValue() {
    const auto live = LiveSwitcher();
    const float base = live ? live->tuningApplier->GetBaseValue(selectedMode, selectedParameter) : 0;
    const float normalized = Settings().raceCameraTuning.Get(selectedMode, selectedParameter);
    valueSlider->Set(normalized, false);

    const RaceCameraTuningRanges_SO& ranges = *Settings().raceCameraTuningRanges;
    std::string value = ranges.Format(selectedParameter, base, normalized);
    // Outside a race there is no camera that it is added to: there it is told as the change that it is.
    const auto* range = live ? nullptr : ranges.GetRange(selectedParameter);
    const bool isChange = range && range->ApplyMode == RaceCameraTuningApplyMode::Additive;
    if (isChange && !value.starts_with('-')) value.insert(0, "+");
    valueText->SetText(value);
}

void CameraPage::ApplyLive(bool allModes) const {
    const auto live = LiveSwitcher();
    if (!live) return;
    if (allModes) live->tuningApplier->ApplyAll(Settings().raceCameraTuning);
    else live->tuningApplier->ApplyMode(Settings().raceCameraTuning, selectedMode);
}

// --- What the player does. The values are saved when the window closes. ---

void CameraPage::OnParameterChosen(RaceCameraTuningParameter parameter) {
    selectedParameter = parameter;
    RefreshValue();
}

void CameraPage::CycleMode(int direction) {
    const List<RaceCameraMode>& modes = configurableModeSet->cyclableModes;
    if (modes.empty()) return;
    const auto found = std::ranges::find(modes, selectedMode);
    const int position = found == modes.end() ? 0 : static_cast<int>(found - modes.begin());
    selectedMode = modes[SettingsStepper::Stepped(position, direction, modes.size())];
    if (const auto live = LiveSwitcher()) live->SetMode(selectedMode, true);
    PopulateUI();
}

void CameraPage::OnSliderChanged(float normalized) {
    Settings().raceCameraTuning.Set(selectedMode, selectedParameter, normalized);
    RefreshValue();
    ApplyLive(false);
}

void CameraPage::OnResetValue() { OnSliderChanged(RaceCameraTuning::Neutral); }

void CameraPage::OnResetAll() {
    Settings().raceCameraTuning.ResetAll();
    PopulateUI();
    ApplyLive(true);
}

void CameraPage::OnSave() {
    Settings().preferredRaceCameraMode->Value = static_cast<int>(selectedMode);
    Save();
    PopulateUI();
}
