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
    static constexpr float DefaultVistaFarClip = 8000;  // m
    static constexpr float DefaultVistaFogDensity = 0.0004f;
    static constexpr int FallbackTargetFps = 60;
    static constexpr float DefaultTrackReflectionRate = 15, DefaultTrackReflectionWindow = 25;

    // The steps that a row chooses from. Each has the number that it stands for, so content may give either.
    enum class LowMediumHighLevel { Low, Medium, High };
    enum class TextureMipmapLimitLevel { FullResolution, HalfResolution, QuarterResolution, EighthResolution };
    enum class TextureFilteringLevel { OneX = 1, TwoX = 2, FourX = 4, EightX = 8, SixteenX = 16 };
    enum class NearClipPlaneValue { PointOne };
    enum class FarClipPlaneValue {
        FiveHundredTwelve = 512,
        SevenHundredSixtyEight = 768,
        OneThousandTwentyFour = 1024,
        OneThousandFiveHundredThirtySix = 1536,
        TwoThousandFortyEight = 2048,
        ThreeThousand = 3000,
    };
    enum class VistaFarClipValue { Six = 6000, Eight = 8000, Ten = 10000 };
    enum class FogStartDistanceValue { SixtyFour = 64, OneHundredTwentyEight = 128, TwoHundredFiftySix = 256 };
    enum class FogEndDistanceValue { FiveHundredTwelve = 512, OneThousandTwentyFour = 1024, TwoThousandFortyEight = 2048 };
    enum class ShadowDistanceValue {
        Off,
        Twenty = 20,
        FortyFive = 45,
        Sixty = 60,
        Eighty = 80,
        OneHundredEighty = 180,
        TwoHundredFifty = 250,
    };
    enum class ShadowResolutionValue {
        Disabled,
        FiveHundredTwelve = 512,
        OneThousandTwentyFour = 1024,
        TwoThousandFortyEight = 2048,
        FourThousandNinetySix = 4096,
    };
    enum class ShadowCascadeCountValue { Disabled, One, Two, Three, Four };
    enum class MsaaSampleCountValue { One = 1, Two = 2, Four = 4 };

    // One tier.
    struct GraphicsSettings {
        std::string displayName;
        int defaultTargetFps = 0;  // at the first launch; switching tiers keeps the player's

        // These and the shadows must agree with the engine's quality level of the tier, which presets are drawn with.
        float renderScale = 0;
        bool fsrUpscaler = false;  // a scene of fewer pixels is enlarged sharply
        MsaaSampleCountValue msaaSampleCountValue{};

        ShadowDistanceValue shadowDistanceValue{};  // m
        ShadowResolutionValue shadowResolutionValue{};
        ShadowCascadeCountValue shadowCascadeCountValue{};
        bool softShadows = false;

        TextureMipmapLimitLevel textureMipmapLimitLevel{};
        TextureFilteringLevel textureFilteringLevel{};  // anisotropy
        bool envHeroFullResolution = false;
        AnisotropicFiltering anisotropicFiltering = AnisotropicFiltering::Disable;

        float lodBias = 0;
        NearClipPlaneValue nearClipPlaneValue{};
        FarClipPlaneValue farClipPlaneValue{};  // m; with distant scenery, how far all the rest is seen
        FogStartDistanceValue fogStartDistanceValue{};  // m
        FogEndDistanceValue fogEndDistanceValue{};      // m
        float fogDensity = 0;
        bool vistaEnabled = false;  // distant scenery
        VistaFarClipValue vistaFarClipValue{};
        float vistaFogDensity = 0;

        bool rearViewMirror = false;
        LowMediumHighLevel mirrorQuality{};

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

        int msaaSampleCount() const { return static_cast<int>(msaaSampleCountValue); }
        float shadowDistance() const { return static_cast<float>(shadowDistanceValue); }
        int shadowResolution() const { return static_cast<int>(shadowResolutionValue); }
        int shadowCascadeCount() const { return static_cast<int>(shadowCascadeCountValue); }
        int textureMipmapLimit() const { return static_cast<int>(textureMipmapLimitLevel); }
        int textureFiltering() const { return static_cast<int>(textureFilteringLevel); }
        float farClipPlane() const { return static_cast<float>(farClipPlaneValue); }
        float fogStartDistance() const { return static_cast<float>(fogStartDistanceValue); }
        float fogEndDistance() const { return static_cast<float>(fogEndDistanceValue); }
        float nearClipPlane() const { return GetNearClipPlane(nearClipPlaneValue); }
        float vistaFarClip() const {
            return vistaFarClipValue == VistaFarClipValue{} ? DefaultVistaFarClip : static_cast<float>(vistaFarClipValue);
        }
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
    static float GetNearClipPlane(NearClipPlaneValue) { return 0.1f; }  // m
    static int FirstLaunchFps(int rowFps, int panelHz);  // the row's, where the screen can show it evenly
};
