#include "ui/settings/graphics_page.h"

#include "engine/platform/window.h"
#include "engine/text/format.h"
#include "engine/text/utf8.h"
#include "engine/time/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/adaptation/thermal_auto_scaler.h"
#include "graphics/quality/auto_graphic_settings_manager.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/quality/graphics_settings_resolver.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/simple_pop_ups.h"
#include "ui/settings/settings_rows.h"

using GraphicsPage = SettingsGraphicsSubViewManager;
using Resolver = GraphicsSettingsResolver;
using namespace Quenbrel;

DESCRIBE(SettingsGraphicsSubViewManager) {
    FIELD(preset);
    FIELD(fps);
    FIELD(colorVision);
    FIELD(resolutionRow);
    FIELD(textureQualityRow);
    FIELD(renderDistanceRow);
    FIELD(brightnessRow);
    FIELD(upscalerRow);
    FIELD(shadowsRow);
    FIELD(motionBlurRow);
    FIELD(reflectionsRow);
    FIELD(mirrorRow);
    FIELD(postMasterRow);
    FIELD(bloomRow);
    FIELD(lensFlareRow);
    FIELD(antiAliasingRow);
    FIELD(thermalAutoRow);
    FIELD(fullScreenRow);
    FIELD(resetButton);
    FIELD(resetMessageTerm);
}

namespace {

constexpr int kPresetCount = Resolver::LevelCount;
constexpr std::array kColorVisionTerms = {"SETTINGS/OFF", "SETTINGS/PROTANOPIA", "SETTINGS/DEUTERANOPIA", "SETTINGS/TRITANOPIA"};

int ColorVisionIndex(int stored) { return Clamp(stored, 0, static_cast<int>(kColorVisionTerms.size()) - 1); }

std::string PresetName(std::optional<int> index) {
    return LocalizationHelper::GetTranslation("SETTINGS/" + ToUpper(index ? GraphicsQualityLevels::TierNames[*index] : "Custom"));
}

}  // namespace

List<int> GraphicsPage::FpsOptions(int panelHz) {
    if (panelHz >= 120) return {30, 40, 60, 90, 120};
    if (panelHz >= 90) return {30, 60, 90};
    return {30, 60};
}

std::array<GraphicsPage::Row, 13> GraphicsPage::PresetRows() const {
    return {resolutionRow, textureQualityRow, renderDistanceRow, brightnessRow, upscalerRow,    shadowsRow, postMasterRow,
            bloomRow,      lensFlareRow,      antiAliasingRow,   motionBlurRow, reflectionsRow, mirrorRow};
}

void GraphicsPage::FirstInit() {
    SettingsPage::FirstInit();
    matrix = GraphicsTierMatrix_SO::Load();
}

void GraphicsPage::OnEnableInit() {
    SettingsPage::OnEnableInit();
    fpsOptions = FpsOptions(AutoGraphicSettingsManager::PanelMaxRefreshHz());
    SettingsToUI();
    ShowFullScreen();
    DetectPreset();
    ShowTexts();

    for (const Row& row : PresetRows()) Listen(row, Bind<&GraphicsPage::OnRowChanged>(this));
    Listen(thermalAutoRow, [this](SettingsToggleSliderRow& row) { ApplyThermalAuto(row.IsOn()); });
    Listen(fullScreenRow, [](SettingsToggleSliderRow& row) { Window::SetFillsScreen(row.IsOn()); });
    subscriptions.Add(Window::OnResized, Bind<&GraphicsPage::ShowFullScreen>(this));  // there are keys for it too
    preset->Listen(subscriptions, [this](int step) { StepPreset(step); });
    colorVision->Listen(subscriptions, [this](int step) { StepColorVision(step); });
    fps->Listen(subscriptions, [this](int step) {
        ApplyFPS(SettingsStepper::Stepped(FpsIndexOf(Settings().targetFPS->Value), step, fpsOptions.size()));
    });
    subscriptions.Add(resetButton->OnClick, Bind<&GraphicsPage::OnReset>(this));
}

void GraphicsPage::Listen(const Row& row, Handler<SettingsToggleSliderRow&> onChanged) {
    row->Bind();
    boundRows.push_back(row);
    subscriptions.Add(row->Changed, std::move(onChanged));
}

void GraphicsPage::OnDisableInit() {
    for (const Row& row : std::exchange(boundRows, {})) row->Unbind();
    SettingsPage::OnDisableInit();
}

// --- Between the controls and the settings ---

void GraphicsPage::SettingsToUI() {
    const GraphicsUserSelection chosen = Resolver::SelectionFrom(Settings());
    resolutionRow->SetWithoutNotify(true, chosen.resolution);
    textureQualityRow->SetWithoutNotify(true, chosen.texture);
    renderDistanceRow->SetWithoutNotify(true, chosen.renderDistance);
    brightnessRow->SetWithoutNotify(true, chosen.brightness + Resolver::BrightnessSteps);
    upscalerRow->SetWithoutNotify(chosen.fsrUpscaler, 0);
    shadowsRow->SetWithoutNotify(chosen.shadowsOn, Resolver::ShadowRow(true, chosen.shadows) - 1);
    postMasterRow->SetWithoutNotify(chosen.postMaster, 0);
    bloomRow->SetWithoutNotify(chosen.postMaster && chosen.bloom, chosen.bloomQuality - 1);
    lensFlareRow->SetWithoutNotify(chosen.postMaster && chosen.lensFlare, chosen.lensFlareQuality - 1);
    antiAliasingRow->SetWithoutNotify(chosen.postMaster && chosen.antiAliasing, 0);
    motionBlurRow->SetWithoutNotify(chosen.motionBlur, chosen.motionBlurQuality);
    reflectionsRow->SetWithoutNotify(chosen.reflections, chosen.reflectionQuality / 2);
    mirrorRow->SetWithoutNotify(chosen.rearMirror, chosen.mirrorQuality);
    thermalAutoRow->SetWithoutNotify(Settings().graphicsThermalAuto, 0);
}

void GraphicsPage::UIToSettings() const {
    SettingsVariablesHolder_SO& settings = Settings();
    settings.graphicsResolution->Value = resolutionRow->Value();
    settings.graphicsTextureQuality->Value = textureQualityRow->Value();
    settings.graphicsRenderDistance->Value = renderDistanceRow->Value();
    settings.graphicsBrightness = brightnessRow->Value() - Resolver::BrightnessSteps;
    settings.graphicsUpscaler = upscalerRow->IsOn();
    settings.graphicsShadowsOn = shadowsRow->IsOn();
    settings.graphicsShadows->Value = shadowsRow->Value() + 1;
    settings.graphicsPostMaster = postMasterRow->IsOn();
    settings.graphicsBloom = bloomRow->IsOn();
    settings.graphicsBloomQuality = bloomRow->Value() + 1;
    settings.graphicsLensFlare = lensFlareRow->IsOn();
    settings.graphicsLensFlareQuality = lensFlareRow->Value() + 1;
    settings.graphicsAntiAliasing = antiAliasingRow->IsOn();
    settings.graphicsMotionBlur->Value = motionBlurRow->IsOn();
    settings.graphicsMotionBlurQuality->Value = motionBlurRow->Value();
    settings.graphicsRealtimeReflections->Value = reflectionsRow->IsOn();
    settings.graphicsReflectionQuality->Value = reflectionsRow->Value() * 2;
    settings.graphicsRearMirror = mirrorRow->IsOn();
    settings.graphicsMirrorQuality = mirrorRow->Value();
}

void GraphicsPage::ShowFullScreen() { fullScreenRow->SetWithoutNotify(Window::FillsScreen(), 0); }

void GraphicsPage::ShowTexts() {
    for (const Row& row : PresetRows()) row->Refresh();
    brightnessRow->valueText->SetText(ToText(brightnessRow->Value() - Resolver::BrightnessSteps, "+0;-0;0"));
    preset->Show(PresetName(currentPresetIndex));
    fps->Show(std::to_string(fpsOptions[FpsIndexOf(Settings().targetFPS->Value)]));
    colorVision->Show(LocalizationHelper::GetTranslation(kColorVisionTerms[ColorVisionIndex(Settings().graphicsColorVision)]));
}

// The stored tier comes first, should two presets draw the same.
void GraphicsPage::DetectPreset() {
    GraphicsUserSelection asCustom = Resolver::SelectionFrom(Settings()), asPreset = asCustom;
    asCustom.isCustom = true;
    asPreset.isCustom = false;
    currentPresetIndex.reset();
    for (const int level : {Resolver::Clamp(asCustom.qualityLevel), 0, 1, 2, 3, 4}) {
        asCustom.qualityLevel = asPreset.qualityLevel = level;
        if (!Resolver::Resolve(matrix, asCustom).EquivalentTo(Resolver::Resolve(matrix, asPreset))) continue;
        currentPresetIndex = level;
        break;
    }
    Settings().isGraphicsCustom = !currentPresetIndex;
}

int GraphicsPage::DetermineBaseQualityLevel() const {
    return Resolver::CustomBaseLevel(resolutionRow->Value(), textureQualityRow->Value(), renderDistanceRow->Value(),
                                     shadowsRow->Value() + 1, shadowsRow->IsOn());
}

void GraphicsPage::SaveAndApply() {
    const int qualityIndex = currentPresetIndex.value_or(DetermineBaseQualityLevel());
    Settings().isGraphicsCustom = !currentPresetIndex;
    Settings().qualitySettings = static_cast<QualitySettings>(qualityIndex);
    ShowTexts();
    Save();
    Common::EventManager::SettingsChanged(qualityIndex);
    Common::EventManager::GraphicsSettingChanged();
}

// --- What the player does ---

void GraphicsPage::OnRowChanged(SettingsToggleSliderRow& row) {
    const bool isPostChild = std::ranges::count(PostChildren(), Row(&row)) > 0;
    if (&row == postMasterRow.Get()) SwitchPostChildren(row.IsOn());
    else if (isPostChild && row.IsOn()) postMasterRow->SetWithoutNotify(true, 0);
    OnControlChanged();
}

void GraphicsPage::SwitchPostChildren(bool on) {
    if (!on) savedChildOn = {bloomRow->IsOn(), lensFlareRow->IsOn(), antiAliasingRow->IsOn()};
    const Resolver::Preset tier = Resolver::Row(matrix, DetermineBaseQualityLevel());
    const auto wanted =
        savedChildOn.value_or(std::array{tier.bloomEnabled, tier.lensFlare, tier.antiAliasing != AntiAliasingMode::Off});
    const std::array<Row, 3> children = PostChildren();
    for (size_t i = 0; i < children.size(); ++i) children[i]->SetWithoutNotify(on && wanted[i], children[i]->Value());
}

void GraphicsPage::OnControlChanged() {
    UIToSettings();
    DetectPreset();
    SaveAndApply();
}

void GraphicsPage::StepPreset(int step) {
    const int fromCustom = step < 0 ? kPresetCount - 1 : 0;
    ApplyPreset(currentPresetIndex ? SettingsStepper::Stepped(*currentPresetIndex, step, kPresetCount) : fromCustom);
}

void GraphicsPage::ApplyPreset(int index) {
    GraphicsSettingsMigration::SyncToLevel(Settings(), matrix, index);
    SettingsToUI();
    currentPresetIndex = index;
    SaveAndApply();
}

void GraphicsPage::StepColorVision(int step) {
    int& stored = Settings().graphicsColorVision;
    stored = SettingsStepper::Stepped(ColorVisionIndex(stored), step, kColorVisionTerms.size());
    OnControlChanged();
}

int GraphicsPage::FpsIndexOf(int wanted) const {
    const int shown = fpsOptions.Contains(wanted) ? wanted : GraphicsTierMatrix_SO::FallbackTargetFps;
    return static_cast<int>(std::ranges::find(fpsOptions, shown) - fpsOptions.begin());
}

void GraphicsPage::ApplyFPS(int index) {
    Settings().targetFPS->Value = fpsOptions[index];
    Time::SetTargetFrameRate(fpsOptions[index]);
    ShowTexts();
    Save();
    Common::EventManager::TargetFPSChanged(fpsOptions[index]);
}

void GraphicsPage::ApplyThermalAuto(bool on) {
    Settings().graphicsThermalAuto = ThermalAutoScaler::AutoEnabled = on;
    Save();
}

// Past the queue, in which the question would wait for this window to close.
void GraphicsPage::OnReset() {
    const auto reset = [page = Ref<GraphicsPage>(this)] {
        if (page) page->ResetToDefaults();
    };
    UI::EventManager::OpenPopUp(PopUpNameStrings::YesAndNo, New<YesNoPopUpData>(reset, resetMessageTerm, ""));
}

void GraphicsPage::ResetToDefaults() {
    Settings().graphicsBrightness = Settings().graphicsColorVision = 0;
    ApplyThermalAuto(false);
    const int tier = AutoGraphicSettingsManager::DeviceFirstLaunchTier();
    ApplyPreset(tier);
    ApplyFPS(FpsIndexOf(AutoGraphicSettingsManager::DeviceFirstLaunchFps(tier)));
}
