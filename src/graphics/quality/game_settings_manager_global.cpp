/*
 * Carries the stored settings into the engine. Resolve joins the stored selection with the tier
 * matrix into one set of values; SettingsChanged applies it together with the engine's quality
 * level, ApplyGranularSettings without that level, and both publish it at the end.
 * InRaceUpgradeGuard may put an application off, which OnSceneReadyToPlay makes up for. Because
 * the level's own values are overwritten in place, the level is always switched before anything is
 * written into it.
 */
#include "graphics/quality/game_settings_manager_global.h"

#include "engine/camera/virtual_camera.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/render/quality.h"
#include "engine/render/screen.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_type.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/adaptation/in_race_upgrade_guard.h"
#include "graphics/adaptation/memory_pressure_brake.h"
#include "graphics/adaptation/thermal_auto_scaler.h"
#include "graphics/quality/auto_graphic_settings_manager.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/quality/graphics_settings_resolver.h"
#include "graphics/scenery/texture_aniso_tier_cap.h"
#include "graphics/scenery/vista_applier.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"
#include "services/analytics/analytics_device_signals.h"
#include "services/analytics/analytics_manager.h"

using Applier = GameSettingsManager_Global;
namespace CommonHub = Quenbrel::Common::EventManager;

DESCRIBE(GameSettingsManager_Global) {}

namespace {

SettingsVariablesHolder_SO& Stored() { return *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO; }
int StoredQuality() { return static_cast<int>(Stored().qualitySettings); }

// Any value besides the two named ones means filtering everywhere.
TextureDetail::Anisotropy EngineMode(AnisotropicFiltering filtering) {
    if (filtering == AnisotropicFiltering::Disable) return TextureDetail::Anisotropy::Off;
    return filtering == AnisotropicFiltering::Enable ? TextureDetail::Anisotropy::AsTheyAre
                                                     : TextureDetail::Anisotropy::Everywhere;
}

}  // namespace

void Applier::InitAwake() {
    currentSettings_SO = GlobalVariablesHolder_SO::Instance()->ActiveSettingsType();
    // Has to come before the first Resolve, which reads the stored settings that this brings up to
    // date.
    GraphicsSettingsMigration::EnsureMigrated(Stored(), GraphicsTierMatrix());
    ThermalAutoScaler::AutoEnabled = Stored().graphicsThermalAuto;
    SettingsChanged(StoredQuality());
    // Follows the tier, because the bias for detail is written into whichever quality level is
    // then current.
    ApplyGranularSettings();
    ApplyTargetFPS(Stored().targetFPS->Value);
}

void Applier::OnEnableInit() {
    subscriptions.Add(CommonHub::OnSettingsChanged, Bind<&Applier::SettingsChanged>(this));
    subscriptions.Add(CommonHub::OnGraphicsSettingChanged, Bind<&Applier::ApplyGranularSettings>(this));
    subscriptions.Add(CommonHub::OnTargetFPSChanged, Bind<&Applier::ApplyTargetFPS>(this));
    subscriptions.Add(ThermalAutoScaler::ScaleChanged, &OnThermalScaleChanged);
    subscriptions.Add(CommonHub::OnSceneReadyToPlay, Bind<&Applier::OnSceneReadyToPlay>(this), kPictureWhenReady);
    subscriptions.Add(CommonHub::OnSceneAboutToBeReady, Bind<&Applier::OnSceneAboutToBeReady>(this));
    // A resize applies the published settings again instead of resolving the stored ones, so a
    // change that was put off does not slip in this way.
    subscriptions.Add(Window::OnResized, Bind<&Applier::OnWindowResized>(this));
    AnalyticsDeviceSignals::Install(GraphicsQualityLevels::CurrentTier, ThermalAutoScaler::Level, ThermalAutoScaler::Signal,
                                    MemoryPressureBrake::Engaged);
}

void Applier::OnDisableInit() { subscriptions.Clear(); }

// Loaded at the first request. A load that gave nothing is tried again at the next one.
const Ref<GraphicsTierMatrix_SO>& Applier::GraphicsTierMatrix() {
    if (!graphicsTierMatrix) graphicsTierMatrix = GraphicsTierMatrix_SO::Load();
    return graphicsTierMatrix;
}

ResolvedGraphicsSettings Applier::Resolve() {
    return GraphicsSettingsResolver::Resolve(GraphicsTierMatrix(), GraphicsSettingsResolver::SelectionFrom(Stored()));
}

// --- What the hub asks for ---

void Applier::SettingsChanged(int qualityIndex) {
    qualityIndex = GraphicsSettingsResolver::Clamp(qualityIndex);  // a save may hold any number
    // Written before Resolve, which reads the tier from there, and kept even if the application is
    // put off below.
    Stored().qualitySettings = static_cast<QualitySettings>(qualityIndex);
    const ResolvedGraphicsSettings resolved = Resolve();
    // Leaving here keeps _oldQualityIndex as it was, so the change is still reported once it is
    // made up for.
    if (InRaceUpgradeGuard::ShouldDefer(resolved, "tier")) return;
    // At the first application the old index is -1: the tier becomes an attribute, but is not
    // logged as a change.
    if (qualityIndex != _oldQualityIndex) ReportQuality(_oldQualityIndex != -1);

    currentSettings_SO = GlobalVariablesHolder_SO::Instance()->ActiveSettingsType();
    // Comes before the surface and scale, whose overrides go into the current level; the other way
    // round they would land in the level being left.
    ChangeQualityLevel(qualityIndex);
    ApplySurfaceAndScale(resolved);
    SetMaterialQuality();
    // This switch lasts only where the resolved far plane is 0 or less; otherwise
    // ApplyCameraAndFog replaces the whole fog right after.
    SetFog();
    ApplySkarvoltQualitySettings(resolved);
    GraphicsSettingsState::Publish(resolved);
    _oldQualityIndex = qualityIndex;
}

void Applier::ApplyGranularSettings() {
    const ResolvedGraphicsSettings resolved = Resolve();
    if (InRaceUpgradeGuard::ShouldDefer(resolved, "granular")) return;
    ApplySurfaceAndScale(resolved);
    // The brake's offset is added to the player's limit, 1 and 1 giving 2, and the stored setting
    // stays untouched. The groups below get the limit without it.
    TextureDetail::SetMipLimit(resolved.textureMipmapLimit + MemoryPressureBrake::MipOffset);
    TextureMipGroups::Apply(resolved.textureMipmapLimit, resolved.envHeroFullResolution);
    Quality::Current().lodBias = resolved.lodBias;
    ApplySkarvoltQualitySettings(resolved);
    GraphicsSettingsState::Publish(resolved);
}

// Expects the player's stored rate, not one already reduced, since the scaler works out the
// effective rate on every call.
void Applier::ApplyTargetFPS(int framesPerSecond) { Time::SetTargetFrameRate(ThermalAutoScaler::EffectiveFps(framesPerSecond)); }

// --- Each scene brings cameras and textures of its own ---

void Applier::OnSceneAboutToBeReady() {
    RebuildTextureAnisoCache("preReady");
    // Tells OnSceneReadyToPlay that this scene's cache is done, so that it is not built twice.
    anisoCacheBuiltBeforeReady = true;
}

void Applier::OnSceneReadyToPlay() {
    // Lasts to the end of this method, so that nothing applied in it is put off again.
    const InRaceUpgradeGuard::Suspension suspension;
    // Takes the full way, since the granular one would not switch the engine's quality level.
    if (InRaceUpgradeGuard::TakePending()) SettingsChanged(StoredQuality());
    SetFog();
    // The exchange also clears the flag, so an early build counts for one scene only. A scene
    // without one gets its cache here.
    if (!std::exchange(anisoCacheBuiltBeforeReady, false)) RebuildTextureAnisoCache("ready");
    // Goes through the hub, so that its other subscribers hear of it along with
    // ApplyGranularSettings.
    CommonHub::GraphicsSettingChanged();
    ApplyTargetFPS(Stored().targetFPS->Value);  // the start of the game ends on a rate of its own
    StartRoutine(ApplyGranularSettingsNextFrame());
}

Routine Applier::ApplyGranularSettingsNextFrame() {
    co_await NextFrame();
    // The suspension in OnSceneReadyToPlay has ended by now, so this one is needed. Made after the
    // wait, it does not hold the guard off for the frame in between.
    const InRaceUpgradeGuard::Suspension suspension;
    CommonHub::GraphicsSettingChanged();
}

void Applier::RebuildTextureAnisoCache(const std::string& reason) {
    TextureAnisoTierCap::RebuildSceneTextureCacheAndApply(Resolve().textureFiltering, reason);
}

// --- The steps ---

void Applier::ReportQuality(bool isChange) {
    const auto analytics = AnalyticsManager::Instance();
    if (!analytics) return;
    analytics->AddAttribute("GraphicValue", ToText(Stored().qualitySettings));
    if (isChange) analytics->LogGraphics(Stored().qualitySettings);
}

void Applier::ChangeQualityLevel(int qualityIndex) {
    const int level = GraphicsQualityLevels::FindLevel(qualityIndex);
    // If no level bears the tier's name, the tier's number itself serves as the level's index.
    Quality::SetLevel(level == -1 ? qualityIndex : level);
}

int Applier::NativeScreenWidth() { return Window::Width(); }

void Applier::ApplySurfaceAndScale(const ResolvedGraphicsSettings& resolved) {
    // Height by width, so a window of 2560 by 1440 gives a surface of 1920 by 1080. A width of 0
    // is raised to 1 for the division.
    const double aspectRatio = static_cast<double>(Window::Height()) / std::max(1, Window::Width());
    if (SurfaceOverride.first > 0) Screen::SetSurface(SurfaceOverride.first, SurfaceOverride.second);
    else Screen::SetSurface(SurfaceWidth(), RoundToInt(aspectRatio * SurfaceWidth()));

    // The thermal scale is taken off first and put back last. Otherwise PipelineOverride would
    // save the reduced scale as the level's own and later restore it.
    ThermalAutoScaler::RestoreScale();
    PipelineOverride::Apply(resolved);
    ThermalAutoScaler::ApplyScale();
    // The bias depends on the final render scale, so it is worked out again after both.
    OnThermalScaleChanged();
}

void Applier::OnThermalScaleChanged() {
    // The width really drawn: a surface of 1920 at a scale of 0.75 gives 1440.
    SetGlobalMipmapBiasValue(RoundToInt(Quality::Current().renderScale * static_cast<float>(SurfaceWidth())));
}

void Applier::SetGlobalMipmapBiasValue(int sceneWidth) {
    // Runs from -1 at 1280 pixels and below to 0 at 1600 and above; 1440 gives -0.5.
    ShaderGlobals::Values().SetFloat("_MipmapBias", Clamp(static_cast<float>(sceneWidth - 1280) / 320 - 1, -1.f, 0.f));
}

// All three are written each time, so that the keyword of the previous quality goes off.
void Applier::SetMaterialQuality() const {
    const MaterialQuality quality = currentSettings_SO->materialQuality;
    ShaderGlobals::SetKeyword("MATERIAL_QUALITY_LOW", quality == MaterialQuality::Low);
    ShaderGlobals::SetKeyword("MATERIAL_QUALITY_MEDIUM", quality == MaterialQuality::Medium);
    ShaderGlobals::SetKeyword("MATERIAL_QUALITY_HIGH", quality == MaterialQuality::High);
}

void Applier::SetFog() const { Quality::Fog().on = currentSettings_SO->useFog; }

void Applier::ApplySkarvoltQualitySettings(const ResolvedGraphicsSettings& resolved) {
    TextureDetail::SetMode(EngineMode(resolved.anisotropicFiltering));
    TextureAnisoTierCap::ApplyLevelFromSceneRenderers(resolved.textureFiltering);
    ApplyCameraAndFog(resolved);

    // The guard overrules the player's selection: no mirror, and reflections at level 0, while the
    // stored settings stay as they are.
    const bool guard = AutoGraphicSettingsManager::SecondaryCameraGuardActive();
    CockpitMirrorSettings::Set(resolved.rearViewMirror && !guard, resolved.mirrorQuality);
    CarRealtimeReflectionSettings::SetTierOverrides(resolved.reflectionFacesPerFrame, resolved.reflectionFramesPerFace,
                                                    resolved.reflectionResolution, resolved.reflectionFarClip);
    CarRealtimeReflectionSettings::Set(guard ? 0 : resolved.ReflectionLevel());

    // These are watched settings: a change raises the blur's StateVersion, and values out of range
    // are clamped there.
    CameraMotionBlurRuntime::Enabled = resolved.cameraMotionBlur;
    CameraMotionBlurRuntime::Level = resolved.cameraMotionBlurQuality;
    CameraMotionBlurRuntime::TierBlurDownsample = resolved.motionBlurDownsample;
}

void Applier::ApplyCameraAndFog(const ResolvedGraphicsSettings& resolved) {
    // Without a far plane the cameras, the vista and the fog all keep what they have.
    if (resolved.farClipPlane <= 0) return;
    const auto clip = [&](auto& lens) {
        lens.far = resolved.farClipPlane;
        // A near plane of 0 or less leaves each camera its own.
        if (resolved.nearClipPlane > 0) lens.near = resolved.nearClipPlane;
    };
    for (const auto& camera : Scenes::FindAll<VirtualCamera>(true)) clip(camera->lens);
    const Ref<Camera> main = Camera::Main();
    if (main) clip(*main);
    VistaApplier::Apply(main, resolved);
    // Replaces the fog as a whole and switches it on, whatever SetFog wrote before.
    Quality::Fog() = {true, resolved.fogDensity, resolved.fogStartDistance, resolved.fogEndDistance};
}
