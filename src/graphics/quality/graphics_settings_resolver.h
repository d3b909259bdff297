// From what the player has chosen to what holds. A preset is one row of the tier matrix; a custom selection takes each group
// of values from the row that its slider names. Without a matrix the default rows serve.
#pragma once

#include "graphics/quality/resolved_graphics_settings.h"

class SettingsVariablesHolder_SO;

struct GraphicsUserSelection {
    int qualityLevel = 0;
    bool isCustom = false;
    int resolution = 0, texture = 0, renderDistance = 0, shadows = 0;  // tiers
    bool shadowsOn = false, fsrUpscaler = false;
    bool rearMirror = false;
    int mirrorQuality = 0;  // 0 to 2
    bool reflections = false;
    int reflectionQuality = 0;  // 0 to 4
    bool motionBlur = false;
    int motionBlurQuality = 0;  // 0 to 4
    bool postMaster = false, colorGrading = false;
    bool bloom = false;
    int bloomQuality = 0;  // 1 to 3
    bool vignette = false, chromaticAberration = false;
    bool lensFlare = false;
    int lensFlareQuality = 0;  // 1 or 2
    bool antiAliasing = false;
    int colorVision = 0;  // 0 to 3
    int brightness = 0;   // -2 to 2
};

class GraphicsSettingsResolver {
public:
    using Profile = Ref<GraphicsTierMatrix_SO>;
    using Preset = GraphicsTierMatrix_SO::GraphicsSettings;
    static constexpr int LevelCount = GraphicsTierMatrix_SO::TierCount, BrightnessSteps = 2;

    static GraphicsUserSelection SelectionFrom(const SettingsVariablesHolder_SO& settings);
    static ResolvedGraphicsSettings Resolve(const Profile& matrix, const GraphicsUserSelection& selection,
                                            std::string_view prefix = "Android");

    static Preset Row(const Profile& matrix, int level, std::string_view prefix = "Android");
    // The highest tier's that passes; all zero for none.
    static Preset TopRowWith(const Profile& matrix, std::string_view prefix, const std::function<bool(const Preset&)>& test);
    static ResolvedGraphicsSettings FromRow(const Preset& row, int level, bool isCustom);

    static int Clamp(int level) { return ::Clamp(level, 0, LevelCount - 1); }
    static int ShadowRow(bool shadowsOn, int shadows) { return shadowsOn ? std::max(1, Clamp(shadows)) : 0; }
    // The tier on which a custom selection runs.
    static int CustomBaseLevel(int resolution, int texture, int renderDistance, int shadows);
    static int CustomBaseLevel(int resolution, int texture, int renderDistance, int shadows, bool shadowsOn);

    static void ApplyVista(ResolvedGraphicsSettings& resolved, const Preset& row);
    static void CopyReflectionOverrides(ResolvedGraphicsSettings& resolved, const Preset& row);
    static void CopyTrackReflections(ResolvedGraphicsSettings& resolved, const Preset& row);
};

// Writes rows into the stored single choices.
class GraphicsSettingsMigration {
public:
    static constexpr int CurrentVersion = 2;

    static void EnsureMigrated(SettingsVariablesHolder_SO& settings, const Ref<GraphicsTierMatrix_SO>& matrix);
    static void SyncToLevel(SettingsVariablesHolder_SO& settings, const Ref<GraphicsTierMatrix_SO>& matrix, int level);
    static void SyncPostFromRow(SettingsVariablesHolder_SO& settings, const GraphicsTierMatrix_SO::GraphicsSettings& row);
};
