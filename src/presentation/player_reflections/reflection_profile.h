#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/races.h"

class Material;
class Shader;

// How the surroundings of the player's car are captured at one level of quality.
struct ReflectionLevelSettings {
    int resolution = 64;  // pixels of a face
    int framesPerFace = 1;
    int facesPerFrame = 0;                   // at least 1 when it is used
    float farClip = 120, bonnetFarClip = 0;  // m
    float lodBiasMultiplier = 1;
    float intensity = 1;
    bool reflectTraffic = false, reflectVehicles = false, reflectProps = false;
};

class CarRealtimeReflectionProfile_SO : public DataAsset {
public:
    using LevelSettings = ReflectionLevelSettings;
    static constexpr std::string_view TrafficLayer = "Traffic", PropLayer = "Torvex_Prop";

    static List<LevelSettings> UsualLevels();
    static List<std::string> UsualExcludedLayers();

    List<LevelSettings> levels = UsualLevels();  // 1 to 5
    float captureHeight = 1, nearClip = 0.3f;    // m
    bool skipBottomFace = true;
    List<std::string> excludedLayers = UsualExcludedLayers();
    List<RaceCameraMode> disabledInCameraModes = {RaceCameraMode::Cockpit};
    std::string renderingLayerName = "PlayerCarReflection";

    // The bonnet fills much of its view, and mirrors what lies ahead.
    bool bonnetPath = true;
    int bonnetResolutionScale = 2, bonnetMaxResolution = 512;

    bool includeGlassAndChrome = true;
    Ref<Shader> reflectiveLitShader;
    bool anySmoothMaterial = true;  // whatever its name
    List<std::string> glassChromeNamePatterns = {"Glass", "Window", "Chrome", "Silver", "Aluminum", "Exhaust", "Metal"};
    List<std::string> glassChromeExcludePatterns = {"Mirror"};
    float glassChromeMinSmoothness = 0.85f;

    LevelSettings GetLevel(int level) const;
    bool IsDisabledIn(RaceCameraMode mode) const { return disabledInCameraModes.Contains(mode); }
    // An override below 0 leaves it to the level.
    uint32_t GetCullingMask(uint32_t baseMask, int level, int trafficOverride, int propsOverride) const;
    float RefreshHz(const LevelSettings& row, float fps) const;  // of the whole cube
    bool IsGlassOrChromeCandidate(const Ref<Material>& material) const;
    static bool Contains(std::string_view text, std::string_view pattern);  // whatever the case
};
