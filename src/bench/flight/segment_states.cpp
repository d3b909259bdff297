#include "bench/flight/arms.h"

#include "bench/knobs/pipeline.h"
#include "engine/platform/window.h"
#include "engine/render/quality.h"
#include "engine/render/screen.h"
#include "engine/text/parse.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/post/scene_post_fx.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "graphics/quality/game_settings_manager_global.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"

using SettingsManager = GameSettingsManager_Global;
using Reflections = CarRealtimeReflectionSettings;

namespace {

int HeightFor(double width) { return RoundToInt(width * Window::Height() / std::max(1, Window::Width())); }

// The settings manager keeps to this size too, whatever it applies meanwhile.
void TakeSurface(int width, int height) {
    SettingsManager::SurfaceOverride = {width, height};
    Screen::SetSurface(width, height);
}

void ApplySettingsToEffects() {
    if (!GraphicsSettingsState::HasValue()) return;
    for (const Ref<SkarvoltScenePostFX>& effects : Scenes::FindAll<SkarvoltScenePostFX>())
        if (effects->drivenByGraphicsSettings) effects->ApplyDriven(GraphicsSettingsState::Current());
}

}  // namespace

void SegmentStates::ApplySegmentPreset(const std::string& preset) {
    CameraMotionBlurRuntime::ClearOverrides();
    if (preset == "SetupOnly") CameraMotionBlurRuntime::Mode = CameraMotionBlurRuntime::CostMode::SetupOnly;
    if (preset.size() == 2 && preset[0] == 'L' && std::isdigit(static_cast<unsigned char>(preset[1])))
        CameraMotionBlurRuntime::Level = preset[1] - '0';
}

// What it was before any change of the flight's.
float SegmentStates::KeepRenderScale() {
    return savedRenderScale.try_emplace(Quality::Level(), Quality::Current().renderScale).first->second;
}

// The modes reach the same number of pixels in different ways: by a smaller surface, by the render scale, or by both.
std::string SegmentStates::ApplyResMode(ResMode mode) {
    if (mode == ResMode::Keep) {
        const auto [width, height] = BenchPipeline::ScreenSize();
        return Format("surfReq={0}x{1}", width, height);
    }
    KeepRenderScale();
    const int step = GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->graphicsResolution->Value;
    const auto tier = static_cast<size_t>(Clamp(step, 0, 4));
    const float tierScale = LegacyTierScale[tier], fraction = LegacySurfaceFraction[tier];
    const auto native = static_cast<float>(SettingsManager::NativeScreenWidth()),
               widest = static_cast<float>(SettingsManager::SurfaceWidth());
    const float target = tierScale * fraction * widest;

    float width = widest, scale = target / widest;  // D
    if (mode == ResMode::A) width = fraction * widest, scale = tierScale;
    if (mode == ResMode::B) width = target, scale = 1;
    if (mode == ResMode::C) width = native, scale = target / native;
    const int wide = RoundToInt(width), high = HeightFor(wide);
    TakeSurface(wide, high);
    Quality::Current().renderScale = scale;
    return Format("surfReq={0}x{1} rsReq={2:0.000} tierRs={3:0.000} ", wide, high, scale, tierScale) +
           Format("surfFrac={0:0.00} native={1} target3D={2:0.0}", fraction, SettingsManager::NativeScreenWidth(), target);
}

// Nothing that draws has resources for its post effects which could be taken away.
std::string SegmentStates::ApplyArm(const std::string& arm) { return arm.empty() ? "" : "rpd=0 rpdChanged=0/0"; }

std::string SegmentStates::ApplyState(const std::string& state) {
    activeState = state;
    if (state.empty()) return {};
    std::string extra;
    QualityLevel& level = Quality::Current();
    if ((state == "hdr" || state == "fsr" || state == "lin") && !stateAsset)
        stateAsset = {Quality::Level(), level.hdr, level.sharpUpscaling};
    if (state == "hdr") level.hdr = true;
    else if (state == "fsr") level.sharpUpscaling = true;
    else if (state == "lin") level.sharpUpscaling = false;
    else if (state.starts_with("refl")) {
        if (!stateReflLevel) stateReflLevel = Reflections::Level;
        Reflections::Set(ParseInteger<int>(state.substr(4)).value_or(*stateReflLevel));
    } else if (const auto width = state[0] == 's' ? ParseInteger<int>(state.substr(1)) : std::nullopt; width > 0) {
        const float before = KeepRenderScale();
        level.renderScale = before * static_cast<float>(SettingsManager::SurfaceWidth()) / static_cast<float>(*width);
        TakeSurface(*width, HeightFor(*width));
        stateSurface = true;
        extra = Format(" stateSurf={0}x{1} stateRs={2:0.000} assetRs={3:0.000}", *width, HeightFor(*width), level.renderScale,
                       before);
    }
    ApplySettingsToEffects();
    return "stateReq=" + state + extra;
}

void SegmentStates::RestoreState() {
    const bool hadAsset = stateAsset.has_value();
    if (const auto before = std::exchange(stateAsset, {})) {
        QualityLevel& level = Quality::Levels().at(static_cast<size_t>(before->level));
        level.hdr = before->hdr, level.sharpUpscaling = before->sharpUpscaling;
    }
    if (const auto before = std::exchange(stateReflLevel, {})) Reflections::Set(*before);
    if (std::exchange(stateSurface, false)) {
        SettingsManager::SurfaceOverride = {0, 0};
        RestoreRenderScales();
        Screen::SetSurface(SettingsManager::SurfaceWidth(), HeightFor(SettingsManager::SurfaceWidth()));
    }
    if (hadAsset) ApplySettingsToEffects();
    activeState.clear();
}

void SegmentStates::RestoreRenderScales() {
    for (const auto& [level, scale] : std::exchange(savedRenderScale, {}))
        Quality::Levels().at(static_cast<size_t>(level)).renderScale = scale;
}
