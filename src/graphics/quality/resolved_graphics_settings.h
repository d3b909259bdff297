// The graphics settings as they hold. Whatever depends on quality reads them, and hears when they were applied anew:
//
//     if (GraphicsSettingsState::HasValue()) Follow(GraphicsSettingsState::Current());
//     subscriptions.Add(GraphicsSettingsState::Changed, Bind<&Effect::Follow>(this));
#pragma once

#include "engine/events/event.h"
#include "graphics/quality/graphics_tier_matrix.h"

// The fields mean what they do in a row of the tier matrix.
struct ResolvedGraphicsSettings {
    static constexpr float BrightnessStepEV = 0.5f;

    int qualityLevel = 0;  // the tier; of a custom selection the one that it is based on
    bool isCustom = false;

    float renderScale = 0;
    bool fsrUpscaler = false;
    int msaaSampleCount = 0;

    float shadowDistance = 0;
    int shadowResolution = 0, shadowCascadeCount = 0;
    bool softShadows = false;

    int textureMipmapLimit = 0, textureFiltering = 0;
    bool envHeroFullResolution = false;
    AnisotropicFiltering anisotropicFiltering = AnisotropicFiltering::Disable;

    float lodBias = 0;
    float nearClipPlane = 0, farClipPlane = 0;  // m, of the camera
    float detailDistance = 0;                   // m; only distant scenery is seen beyond it
    bool vistaEnabled = false;
    float vistaFarClip = 0, vistaFogDensity = 0;
    float fogStartDistance = 0, fogEndDistance = 0, fogDensity = 0;

    bool rearViewMirror = false;
    int mirrorQuality = 0;

    bool realtimeReflections = false;
    int realtimeReflectionQuality = 0;
    int reflectionFacesPerFrame = 0, reflectionFramesPerFace = 0, reflectionResolution = 0;
    float reflectionFarClip = 0;

    bool trackReflections = false;
    int trackReflectionResolution = 0;
    float trackReflectionRate = 0, trackReflectionWindow = 0;
    int trackReflectionSet = 0;

    bool cameraMotionBlur = false;
    int cameraMotionBlurQuality = 0, motionBlurDownsample = 0;

    bool postMaster = false;
    bool colorGrading = false, vignette = false, chromaticAberration = false;
    bool bloom = false;
    int bloomQuality = 0;
    bool lensFlare = false;
    int lensFlareQuality = 0;
    bool antiAliasing = false;
    AntiAliasingMode antiAliasingMode = AntiAliasingMode::Off;

    ColorVisionMode colorVision = ColorVisionMode::Off;
    int brightness = 0;  // -2 to 2

    bool NeedsLookPass() const { return colorVision != ColorVisionMode::Off || brightness != 0; }
    float BrightnessEV() const { return static_cast<float>(brightness) * BrightnessStepEV; }
    int ReflectionLevel() const { return realtimeReflections ? Clamp(realtimeReflectionQuality, 1, 5) : 0; }
    bool OverridesPipelineAsset() const { return isCustom; }

    bool EquivalentTo(const ResolvedGraphicsSettings& other) const;  // draws the same: what is switched off does not count
    static bool Near(float a, float b) { return std::abs(a - b) < 0.0001f; }
};

class GraphicsSettingsState {
public:
    static const ResolvedGraphicsSettings& Current() { return current; }
    static bool HasValue() { return hasValue; }  // false before the first application
    [[clang::no_destroy]] static inline constinit Event<ResolvedGraphicsSettings> Changed;  // also when nothing differs

    static void Publish(const ResolvedGraphicsSettings& resolved);
    static void ResetStatics();

private:
    static ResolvedGraphicsSettings current;
    static bool hasValue;
};
