#include "presentation/player_reflections/reflection_profile.h"

#include "engine/render/material.h"
#include "engine/text/words.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/side_camera.h"

DESCRIBE(ReflectionLevelSettings) {
    FIELD(resolution);
    FIELD(framesPerFace);
    FIELD(facesPerFrame);
    FIELD(farClip);
    FIELD(bonnetFarClip);
    FIELD(lodBiasMultiplier);
    FIELD(intensity);
    FIELD(reflectTraffic);
    FIELD(reflectVehicles);
    FIELD(reflectProps);
}
DESCRIBE(CarRealtimeReflectionProfile_SO) {
    FIELD(levels);
    FIELD(captureHeight);
    FIELD(nearClip);
    FIELD(skipBottomFace);
    FIELD(excludedLayers);
    FIELD(disabledInCameraModes);
    FIELD(renderingLayerName);
    FIELD(bonnetPath);
    FIELD(bonnetResolutionScale);
    FIELD(bonnetMaxResolution);
    FIELD(includeGlassAndChrome);
    FIELD(reflectiveLitShader).MayBeEmpty();
    FIELD(anySmoothMaterial);
    FIELD(glassChromeNamePatterns);
    FIELD(glassChromeExcludePatterns);
    FIELD(glassChromeMinSmoothness);
}

List<ReflectionLevelSettings> CarRealtimeReflectionProfile_SO::UsualLevels() {
    return {{64, 6, 0, 120, 0, 0.3f, 1, false, false, false},
            {64, 4, 0, 160, 0, 0.35f, 1, false, false, true},
            {96, 3, 0, 220, 0, 0.45f, 1, true, false, true},
            {112, 2, 0, 300, 0, 0.6f, 1, true, false, true},
            {128, 1, 0, 400, 0, 0.8f, 1, true, false, true}};
}

List<std::string> CarRealtimeReflectionProfile_SO::UsualExcludedLayers() {
    return {"UI",
            "MainCameraOnly",
            "Torvex_Vehicle",
            "Torvex_WheelCollider",
            "Torvex_DetachablePart",
            "Torvex_Obstacle",
            "HeadLight",
            "BrakeLight",
            "PlayerCarTriggerCollider",
            "AICarTriggerCollider",
            "SnapshotLayer"};
}

ReflectionLevelSettings CarRealtimeReflectionProfile_SO::GetLevel(int level) const {
    LevelSettings row = levels[Clamp(level - 1, 0, levels.Count() - 1)];
    row.facesPerFrame = std::max(row.facesPerFrame, 1);
    return row;
}

uint32_t CarRealtimeReflectionProfile_SO::GetCullingMask(uint32_t baseMask, int level, int trafficOverride,
                                                         int propsOverride) const {
    const LevelSettings row = GetLevel(level);
    List<std::string> left = excludedLayers;
    if (trafficOverride < 0 ? !row.reflectTraffic : trafficOverride == 0) left.emplace_back(TrafficLayer);
    if (propsOverride < 0 ? !row.reflectProps : propsOverride == 0) left.emplace_back(PropLayer);
    return baseMask & ~MaskOfKnownLayers(left);
}

float CarRealtimeReflectionProfile_SO::RefreshHz(const LevelSettings& row, float fps) const {
    return static_cast<float>(row.facesPerFrame) * fps /
           static_cast<float>((skipBottomFace ? 5 : 6) * std::max(row.framesPerFace, 1));
}

bool CarRealtimeReflectionProfile_SO::Contains(std::string_view text, std::string_view pattern) {
    return !pattern.empty() && ContainsIgnoringCase(text, pattern);
}

bool CarRealtimeReflectionProfile_SO::IsGlassOrChromeCandidate(const Ref<Material>& material) const {
    if (!material || material->ShaderName() != "Lit" || material->GetFloat("_Smoothness") < glassChromeMinSmoothness)
        return false;
    if (material->IsKeywordOn("_EMISSION") || material->IsKeywordOn("_ALPHATEST_ON")) return false;
    const auto isNamed = [&](const std::string& pattern) { return Contains(material->name, pattern); };
    return std::ranges::none_of(glassChromeExcludePatterns, isNamed) &&
           (anySmoothMaterial || std::ranges::any_of(glassChromeNamePatterns, isNamed));
}

ReflectionLevelSettings CarRealtimeReflectionSettings::WithOverrides(ReflectionLevelSettings row) {
    const auto choose = []<class T>(T& value, T tier, std::type_identity_t<T> debug) {
        value = debug > 0 ? debug : tier > 0 ? tier : value;
    };
    choose(row.facesPerFrame, tierFacesPerFrame, DebugFacesPerFrame);
    choose(row.framesPerFace, tierFramesPerFace, DebugFramesPerFace);
    choose(row.resolution, tierResolution, DebugResolution);
    choose(row.farClip, tierFarClip, DebugFarClip);
    return row;
}

ReflectionLevelSettings CarRealtimeReflectionSettings::ForBonnet(ReflectionLevelSettings row, int scale, int maxResolution) {
    row.resolution = std::min(row.resolution * std::max(scale, 1), std::max(row.resolution, maxResolution));
    row.facesPerFrame = 1;
    if (DebugFarClip <= 0) row.farClip = std::max(row.farClip, row.bonnetFarClip);
    return row;
}
