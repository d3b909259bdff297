// How sharp the scene's textures stay where they are seen at a flat angle. What was applied last also holds for scenes and
// parts that come later.
#pragma once

#include "engine/standard.h"

class TextureAnisoTierCap {
public:
    static constexpr const char *WalkSceneLoaded = "sceneLoaded", *WalkApply = "apply", *WalkRebuild = "rebuild";
    // Hears of each search through the scene: why, milliseconds, and how many renderers, slots, materials and textures.
    static inline std::function<void(std::string_view, float, int, int, int, int)> WalkSink;

    // The textures of the scene's renderers get the level, be it higher or lower; below 1 their own. Answers how many changed.
    static int ApplyLevelFromSceneRenderers(int level);
    static int RebuildSceneTextureCacheAndApply(int level, std::string_view reason = WalkRebuild);
    static void InvalidateSceneTextureCache();

    static int Apply(int cap);  // no texture at all has more; answers how many have less than their own
    static void Restore();

    static int AppliedCap();  // -1 for none, both
    static int AppliedLevel();
    static int TrackedCount();
    // Of the last operation.
    static int LastChangedCount();
    static int LastLoweredCount();
    static int LastRaisedCount();
};

// Textures that are looked at closely shrink by rules of their own.
class TextureMipGroups {
public:
    static constexpr const char *HeroCar = "HeroCar", *EnvHero = "EnvHero";
    static constexpr int HeroCarMaxLimit = 1;

    static void Apply(int globalLimit, bool envHeroFullResolution);
    static int HeroCarLimit(int globalLimit) { return std::min(globalLimit, HeroCarMaxLimit); }
    static int EnvHeroBias(bool fullResolution) { return fullResolution ? 0 : 1; }
};
