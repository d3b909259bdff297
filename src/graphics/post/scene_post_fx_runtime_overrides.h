// A volume above all others, which takes from a scene's look what the player has switched off, and adds what he has asked for.
#pragma once

#include "engine/render/post_volume.h"
#include "graphics/post/scene_post_fx_profile.h"

class ScenePostFXRuntimeOverrides {
public:
    static constexpr float Priority = 1000;

    struct Choice {
        bool colorGrading = false, bloom = false, vignette = false, chromaticAberration = false;
        std::optional<BloomRecipe> bloomRecipe;
        float sceneExposure = 0, brightnessEV = 0;  // EV
        std::optional<Matrix> colorVision;
    };

    explicit ScenePostFXRuntimeOverrides(int layer);
    const Ref<PostOverrides>& Profile() const { return profile; }
    void Apply(const Choice& choice);
    void Dispose();

private:
    Ref<SceneObject> host;
    Ref<PostOverrides> profile;
};
