// What a scene lets the player decide of its effects, and what their steps of quality mean in it.
#pragma once

#include "engine/render/post_effects.h"

class Material;

enum class EffectPolicy { FollowSettings, SceneOwned, Never };

struct BloomRecipe {
    BloomFilter filter = BloomFilter::Box;
    int downscale = 2;
    bool highQualityFiltering = false;
    int maxIterations = 5;  // 2 to 8
};

struct LensFlareRecipe {
    int occlusionSampleCount = 8;
    Ref<Material> data;  // empty: the flare keeps its own
};

class ScenePostFXProfile_SO : public DataAsset {
public:
    using enum EffectPolicy;
    EffectPolicy colorGrading = FollowSettings, bloom = FollowSettings, vignette = FollowSettings;
    EffectPolicy chromaticAberration = FollowSettings, lensFlare = FollowSettings;
    // By step of quality, from 1; the last one serves all above it. Without the override the scene keeps its own values.
    bool overrideBloomRecipes = false, overrideLensFlareRecipes = false;
    List<BloomRecipe> bloomRecipes = {{}, {}, {}};
    List<LensFlareRecipe> lensFlareRecipes = {{}, {}};
    bool lensFlareNeedsDepth = true;  // the camera copies its depth in every frame while flares are on

    static bool Allows(EffectPolicy policy, bool userValue) { return policy == SceneOwned || (userValue && policy != Never); }
    std::optional<BloomRecipe> TryGetBloomRecipe(int quality) const { return Step(overrideBloomRecipes, bloomRecipes, quality); }
    std::optional<LensFlareRecipe> TryGetLensFlareRecipe(int quality) const {
        return Step(overrideLensFlareRecipes, lensFlareRecipes, quality);
    }

private:
    template <class Recipe>
    static std::optional<Recipe> Step(bool overrides, const List<Recipe>& recipes, int quality) {
        if (!overrides || recipes.empty()) return std::nullopt;
        return recipes[std::clamp(quality, 1, recipes.Count()) - 1];
    }
};
