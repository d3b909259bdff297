// The one way from the stored graphics settings into the running game. Whoever changes them tells the common hub.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "graphics/quality/resolved_graphics_settings.h"

class SettingsType_SO;

class GameSettingsManager_Global : public SubManager {
public:
    static constexpr int kWidestSurface = 1920;             // pixels
    static inline std::pair<int, int> SurfaceOverride{0, 0};  // with a width: the scene's pixels, whatever the window's

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    void SettingsChanged(int qualityIndex);  // another tier, or a custom selection on that one
    void ApplyGranularSettings();            // all but the engine's quality level
    void ApplyTargetFPS(int framesPerSecond);

    ResolvedGraphicsSettings Resolve();
    const Ref<GraphicsTierMatrix_SO>& GraphicsTierMatrix();
    static int NativeScreenWidth();
    static int SurfaceWidth() { return std::min(NativeScreenWidth(), kWidestSurface); }
    static void SetGlobalMipmapBiasValue(int sceneWidth);  // textures are read more sharply where the scene has few pixels

private:
    void OnSceneAboutToBeReady();
    void OnSceneReadyToPlay();
    void OnWindowResized() { ApplySurfaceAndScale(GraphicsSettingsState::Current()); }
    Routine ApplyGranularSettingsNextFrame();

    static void OnThermalScaleChanged();
    static void ReportQuality(bool isChange);
    static void ChangeQualityLevel(int qualityIndex);
    static void ApplySurfaceAndScale(const ResolvedGraphicsSettings& resolved);
    static void ApplySkarvoltQualitySettings(const ResolvedGraphicsSettings& resolved);
    static void ApplyCameraAndFog(const ResolvedGraphicsSettings& resolved);
    void SetMaterialQuality() const;
    void SetFog() const;
    void RebuildTextureAnisoCache(const std::string& reason);

    Ref<SettingsType_SO> currentSettings_SO;
    Ref<GraphicsTierMatrix_SO> graphicsTierMatrix;
    int _oldQualityIndex = -1;  // of the last application that was completed
    bool anisoCacheBuiltBeforeReady = false;
    Subscriptions subscriptions{this};
};
