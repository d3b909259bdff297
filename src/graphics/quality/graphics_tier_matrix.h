// What each of the five graphics tiers draws. The content's profile says where the game differs from the default rows.
#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/settings.h"

enum class AntiAliasingMode { Off, FXAA, SMAALow, SMAAMedium, SMAAHigh };
enum class ColorVisionMode { Off, Protanopia, Deuteranopia, Tritanopia };
enum class AnisotropicFiltering { Disable, Enable, ForceEnable };

class GraphicsTierMatrix_SO : public DataAsset {
public:
    static constexpr const char* ResourcesPath = "Skarvolt Graphics Settings Profile";
    static constexpr int TierCount = 5;
    static constexpr float NearClipPlane = 0.1f, DefaultVistaFarClip = 8000;  // m
    static constexpr float DefaultVistaFogDensity = 0.0004f;
    static constexpr int FallbackTargetFps = 60;
    static constexpr float DefaultTrackReflectionRate = 15, DefaultTrackReflectionWindow = 25;

    // One tier.
    struct GraphicsSettings {
        std::string displayName;
        int defaultTargetFps = 0;  // at the first launch; switching tiers keeps the player's

        // These and the shadows must agree with the engine's quality level of the tier, which presets are drawn with.
        float renderScale = 0;
        bool fsrUpscaler = false;  // a scene of fewer pixels is enlarged sharply
        int msaaSampleCount = 0;

        float shadowDistance = 0;  // m; 0: none
        int shadowResolution = 0, shadowCascadeCount = 0;
        bool softShadows = false;

        int textureMipmapLimit = 0;  // so many halvings
        int textureFiltering = 0;    // anisotropy, 1 to 16
        bool envHeroFullResolution = false;
        AnisotropicFiltering anisotropicFiltering = AnisotropicFiltering::Disable;

        float lodBias = 0;
        float farClipPlane = 0;                          // m; with distant scenery, how far all the rest is seen
        float fogStartDistance = 0, fogEndDistance = 0;  // m
        float fogDensity = 0;
        bool vistaEnabled = false;  // distant scenery
        float vistaFarClipValue = 0, vistaFogDensity = 0;

        bool rearViewMirror = false;
        int mirrorQuality = 0;  // 0 to 2

        bool realtimeReflections = false;   // on the player's car
        int realtimeReflectionQuality = 0;  // 1 to 5; each 0 below keeps what that step says
        int reflectionFacesPerFrame = 0, reflectionFramesPerFace = 0, reflectionResolution = 0;
        float reflectionFarClip = 0;

        bool trackReflections = false;
        int trackReflectionResolution = 0;  // at most; 0: that of the track's own
        float trackReflectionRate = 0;      // blends a second
        float trackReflectionWindow = 0;    // m to each side of where two meet; 0: they are swapped
        int trackReflectionSet = 0;         // 0: standard, 1: high

        bool cameraMotionBlur = false;
        int cameraMotionBlurQuality = 0;  // 1 to 5
        int motionBlurDownsample = 0;     // 0: as the effect likes, 1: full size, 2: half

        bool postMaster = false;  // all effects after drawing
        bool colorGrading = false, vignette = false, chromaticAberration = false;
        bool bloomEnabled = false;
        int bloomQuality = 0;  // 1 to 3
        bool lensFlare = false;
        int lensFlareQuality = 0;  // 1 or 2
        AntiAliasingMode antiAliasing = AntiAliasingMode::Off;
        ColorVisionMode colorVision = ColorVisionMode::Off;

        float vistaFarClip() const { return vistaFarClipValue == 0 ? DefaultVistaFarClip : vistaFarClipValue; }
        float effectiveVistaFogDensity() const { return vistaFogDensity > 0 ? vistaFogDensity : DefaultVistaFogDensity; }
        int effectiveDefaultTargetFps() const { return defaultTargetFps >= 1 ? defaultTargetFps : FallbackTargetFps; }
    };

    GraphicsSettings veryLow, low, medium, high, ultra;
    bool iosColumn = false;  // the rows below are authored
    GraphicsSettings iosVeryLow, iosLow, iosMedium, iosHigh, iosUltra;

    GraphicsTierMatrix_SO();
    static Ref<GraphicsTierMatrix_SO> Load();  // empty when the content has none

    GraphicsSettings GetPreset(int tier, std::string_view platformPrefix = "Android") const;  // the nearest that there is
    GraphicsSettings GetPreset(QualitySettings quality) const { return GetPreset(static_cast<int>(quality)); }
    bool HasIosColumn() const { return iosColumn; }
    void CopyAndroidToIos();

    static GraphicsSettings CreateDefault(std::string displayName, int tier);
    static int FirstLaunchFps(int rowFps, int panelHz);  // the row's, where the screen can show it evenly
};
