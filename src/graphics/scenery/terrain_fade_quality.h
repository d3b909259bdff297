// How far the ground keeps its fine detail, by the name of the engine's quality level, which it follows by itself.
#pragma once

#include "engine/standard.h"

class TerrainFadeQuality {
public:
    static constexpr const char *ScaleProperty = "_TerrainFadeScale", *LeanSlicesKeyword = "_TERRAIN_LEAN_SLICES";

    struct Tier {
        std::string_view Match;  // a part of the level's name
        float Scale;             // of the shader's own distances
        bool LeanSlices;         // its cheaper variant
    };
    static constexpr std::array<Tier, 6> Tiers = {{{"Ultra", 1, false},
                                                   {"High", 0.5f, false},
                                                   {"Medium", 0.25f, true},
                                                   {"Low", 0.125f, true},
                                                   {"Very Low", 0.0625f, true},
                                                   {"VeryLow", 0.0625f, true}}};

    static void Apply();
    static void ApplyTier(std::string_view qualityName);
    static int IndexForQuality(std::string_view qualityName);  // of the longest match, in any case; -1 for none
    static float ScaleForQuality(std::string_view qualityName);

    static void SetScale(float scale);
    static void SetLeanSlices(bool on);
    static float Current() { return _current; }  // -1 before the first
    static std::string Describe(float fadeStart, float fadeEnd);  // what a material's distances come to on each tier

private:
    static void OnQualityLevelChanged(int level);

    static inline float _current = -1;
};
