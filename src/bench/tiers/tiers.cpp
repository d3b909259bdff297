/*
 * Puts graphics settings in place for a run: a whole tier, a tier through the game's own
 * synchronisation, a custom mix, or a camera mode. The functions that change settings call
 * PlayersSettings::Keep before their first write, so that the player's values can be given back
 * later. The three that set graphics announce the change after the last write, so listeners see
 * the finished state. Unknown tier and camera names return before anything is kept or changed.
 */
#include "bench/camera_motion_blur_bench.h"
#include "bench/tiers/settings_snapshot.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/types/races.h"
#include "graphics/quality/auto_graphic_settings_manager.h"
#include "graphics/quality/graphics_settings_resolver.h"

using Bench = CameraMotionBlurBench;
using Resolver = GraphicsSettingsResolver;
namespace CommonHub = Quenbrel::Common::EventManager;

namespace {

SettingsVariablesHolder_SO& Settings() { return *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO; }

// The position in TierNames is used as the tier's number: it is cast to QualitySettings and
// indexes TierTargetFps, so the order of these must agree.
std::optional<int> TierIndex(const std::string& name) {
    const auto at = std::ranges::find(Bench::TierNames, name);
    return at == std::end(Bench::TierNames) ? std::nullopt : std::optional(int(at - Bench::TierNames));
}

// Without fps no frame rate event is sent.
void Announce(int tier, std::optional<int> fps = {}) {
    CommonHub::SettingsChanged(tier);
    CommonHub::GraphicsSettingChanged();
    if (fps) CommonHub::TargetFPSChanged(*fps);
}

}  // namespace

// An index outside the table comes back as its number, so TierName(-1) gives "-1" instead of
// reading past the array.
std::string Bench::TierName(int index) { return index >= 0 && index < std::ssize(TierNames) ? TierNames[index] : ToText(index); }

void Bench::ApplyTier(const std::string& name, bool benchRate) {
    const auto tier = TierIndex(name);
    if (!tier) return;
    PlayersSettings::Keep();
    // Either the bench's fixed rate for the tier or the rate that the game's own rule picks for
    // this device.
    const int fps = benchRate ? TierTargetFps[*tier] : AutoGraphicSettingsManager::DeviceFirstLaunchFps(*tier);
    BenchLog("TIERFPS tier={0} fps={1} rule={2} panelHz={3}", name, fps, benchRate ? "bench0" : "ship",
             AutoGraphicSettingsManager::PanelMaxRefreshHz());
    SettingsVariablesHolder_SO& settings = Settings();
    settings.qualitySettings = static_cast<QualitySettings>(*tier);
    settings.isGraphicsCustom = false;
    // The list copies the references, not the variables behind them, so writing Value changes the
    // settings themselves. For tier 3 all five steps become 3.
    for (const auto& step : {settings.graphicsResolution, settings.graphicsTextureQuality, settings.graphicsRenderDistance,
                             settings.graphicsShadows, settings.graphicsPostProcessing})
        step->Value = *tier;
    settings.targetFPS->Value = fps;
    Announce(*tier, fps);
}

void Bench::ApplyTierLikeSettingsScreen(const std::string& name) {
    const auto tier = TierIndex(name);
    if (!tier) return;
    PlayersSettings::Keep();
    // The values come from the tier matrix here instead of one number for all steps. The frame
    // rate is not set by this function, so Announce gets none.
    GraphicsSettingsMigration::SyncToLevel(Settings(), GraphicsTierMatrix_SO::Load(), *tier);
    Settings().isGraphicsCustom = false;
    Settings().qualitySettings = static_cast<QualitySettings>(*tier);
    Announce(*tier);
}

// A text that cannot be parsed counts as a default CustomSpec. The result is the base level that
// the four steps amount to, the same number that the listeners receive.
int Bench::ApplyCustom(const std::string& text) {
    const CustomSpec spec = TryParseCustom(text).value_or(CustomSpec{});
    PlayersSettings::Keep();
    const Ref<GraphicsTierMatrix_SO> matrix = GraphicsTierMatrix_SO::Load();
    const Resolver::Preset low = Resolver::Row(matrix, 1), medium = Resolver::Row(matrix, 2);
    SettingsVariablesHolder_SO& settings = Settings();
    settings.isGraphicsCustom = true;
    settings.graphicsResolution->Value = spec.Res;
    settings.graphicsTextureQuality->Value = spec.Tex;
    settings.graphicsRenderDistance->Value = spec.Dist;
    settings.graphicsShadows->Value = spec.Sh;
    settings.graphicsShadowsOn = spec.Sh > 0;
    settings.graphicsPostProcessing->Value = 1;
    // Has to precede the single switches below: it fills the post-processing settings from the low
    // row, and the spec then overrides those that it names.
    GraphicsSettingsMigration::SyncPostFromRow(settings, low);
    settings.graphicsPostMaster = spec.Post;
    settings.graphicsLensFlare = spec.Flare;
    // At least 1, so that an effect which the spec switches on has a quality even where the medium
    // row says 0.
    settings.graphicsLensFlareQuality = std::max(1, medium.lensFlareQuality);
    settings.graphicsAntiAliasing = spec.Aa;
    settings.graphicsBloom = spec.Bloom;
    settings.graphicsBloomQuality = std::max(1, medium.bloomQuality);
    settings.graphicsMotionBlur->Value = spec.Mb;
    // Stored one lower than in the matrix: a 2 in the row becomes 1 before clamping.
    settings.graphicsMotionBlurQuality->Value = Resolver::Clamp(medium.cameraMotionBlurQuality - 1);
    settings.graphicsRealtimeReflections->Value = spec.Refl;
    settings.graphicsReflectionQuality->Value = Resolver::Clamp(medium.realtimeReflectionQuality - 1);
    settings.graphicsRearMirror = spec.Mirror;
    settings.graphicsMirrorQuality = static_cast<int>(medium.mirrorQuality);
    // The rate is that of tier 2 whatever the spec says, so custom mixes are compared at the same
    // target.
    const int fps = settings.targetFPS->Value = TierTargetFps[2];

    const int base = Resolver::CustomBaseLevel(spec.Res, spec.Tex, spec.Dist, spec.Sh);
    // The spec has no word for the upscaler, so it follows the row of the base level.
    settings.graphicsUpscaler = Resolver::Row(matrix, base).fsrUpscaler;
    Announce(base, fps);
    return base;
}

void Bench::ApplyCameraMode(const std::string& name) {
    const auto mode = EnumValue<RaceCameraMode>(name);
    if (!mode) return;
    PlayersSettings::Keep();
    Settings().preferredRaceCameraMode->Value = static_cast<int>(*mode);
}
