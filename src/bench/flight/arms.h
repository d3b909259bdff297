// What a flight compares: for a part of it the picture is drawn in another way, and afterwards as the player has it.
#pragma once

#include "bench/config.h"
#include "bench/settings/arm_spec.h"
#include "graphics/quality/resolved_graphics_settings.h"

class Camera;
class Light;
class LensFlare;
class SkarvoltScenePostFX;
enum class EdgeSmoothing;
enum class LightShadows;

// Of a whole segment.
class SegmentStates {
public:
    static constexpr float LegacySurfaceFraction[] = {0.5f, 0.6f, 0.8f, 0.9f, 1};  // by the player's step of resolution
    static constexpr float LegacyTierScale[] = {0.6f, 0.65f, 0.8f, 0.85f, 1};

    std::string activeState;

    // Each answers what it did, for the log; nothing for nothing.
    std::string ApplyResMode(ResMode mode);
    static std::string ApplyArm(const std::string& arm);
    std::string ApplyState(const std::string& state);
    void RestoreState();
    void RestoreRenderScales();

    static void ApplySegmentPreset(const std::string& preset);

private:
    struct Asset {
        int level;
        bool hdr, sharpUpscaling;
    };
    float KeepRenderScale();

    std::map<int, float> savedRenderScale;  // by quality level
    std::optional<Asset> stateAsset;
    std::optional<int> stateReflLevel;
    bool stateSurface = false;
};

// Of some frames at a time.
class PictureArms {
public:
    void BeginArms();
    void ApplyArmSpec(const BenchArmSpec& spec);
    void RestoreArms();

    std::string ArmCheck(int segment, int i, const BenchArmSpec& spec, const std::string& state) const;
    int BaseBlurLevel() const { return armBaseMbLevel; }
    std::string SunShadows() const;  // or "nosun"

private:
    void ApplyPost(const BenchArmSpec& spec);

    ResolvedGraphicsSettings armBase;
    std::optional<BenchArmSpec> appliedSpec;
    bool armTouched = false;
    int armBaseMbLevel = 0;
    Ref<Light> sun;
    LightShadows sunShadows{};
    std::optional<EdgeSmoothing> armSmoothing;
    List<Ref<SkarvoltScenePostFX>> adapters;
};

Ref<LensFlare> FindSunFlare();  // even while it is switched off
