/*
 * Holds one volume of priority 1000, whose profile is rewritten from the player's choice. Apply
 * writes only what has to differ from the scene: a value left empty lets the scene's own show
 * through, so switching an effect off needs an explicit neutral value. The constructor builds the
 * volume and its profile, Apply may then be repeated at will, and Dispose ends both.
 */
#include "graphics/post/scene_post_fx_runtime_overrides.h"

#include "engine/objects/scene.h"

namespace {

std::optional<float> ZeroUnless(bool on) { return on ? std::nullopt : std::optional(0.f); }

// Switched on without a recipe, nothing is overridden. With a recipe the intensity still stays the
// scene's, and 12 iterations would become 8.
PostOverrides::Bloom BloomFor(bool on, const std::optional<BloomRecipe>& recipe) {
    if (!on || !recipe) return {.intensity = ZeroUnless(on)};
    return {.filter = recipe->filter,
            .downscale = recipe->downscale,
            .maxIterations = std::clamp(recipe->maxIterations, 2, 8),
            .highQualityFiltering = recipe->highQualityFiltering};
}

// Transposed, so that each axis picks a row of the matrix, in percent: a first row of 0.2, 0.7,
// 0.1 gives 20, 70, 10 for red.
PostOverrides::ChannelMixer MixerFor(const std::optional<Matrix>& matrix) {
    if (!matrix) return {};
    const Matrix rows = matrix->Transposed();
    return {rows.Direction({100, 0, 0}), rows.Direction({0, 100, 0}), rows.Direction({0, 0, 100})};
}

}  // namespace

ScenePostFXRuntimeOverrides::ScenePostFXRuntimeOverrides(int layer)
    : host(SceneObject::Make("[ScenePostFX Runtime Overrides]")), profile(New<PostOverrides>()) {
    Scenes::KeepAcrossScenes(*host);  // its owner may belong to another scene than the active one
    host->layer = layer;
    profile->name = "ScenePostFX Runtime Overrides";
    const Ref<PostVolume> volume = host->Add<PostVolume>();
    volume->priority = Priority;
    volume->sharedProfile = profile;
}

void ScenePostFXRuntimeOverrides::Apply(const Choice& choice) {
    profile->bloom = BloomFor(choice.bloom, choice.bloomRecipe);
    profile->vignette.intensity = ZeroUnless(choice.vignette);
    profile->chromaticAberration.intensity = ZeroUnless(choice.chromaticAberration);
    profile->channelMixer = MixerFor(choice.colorVision);
    if (choice.colorGrading) {
        profile->colorAdjustments = {};
        profile->whiteBalance = {};
        profile->splitToning = {};
        // An override replaces the scene's exposure, so that has to be added in: 0.5 and a
        // brightness of 0.25 give 0.75. At brightness 0 the scene keeps control.
        if (choice.brightnessEV != 0) profile->colorAdjustments.postExposure = choice.sceneExposure + choice.brightnessEV;
    } else {
        // Without grading the scene's exposure is dropped too, and the player's brightness stands
        // alone.
        profile->colorAdjustments = {
            .postExposure = choice.brightnessEV, .contrast = 0, .saturation = 0, .hueShift = 0, .colorFilter = Color::White()};
        profile->whiteBalance = {.temperature = 0, .tint = 0};
        profile->splitToning = {.shadows = PostSettings::kNoTone, .highlights = PostSettings::kNoTone, .balance = 0};
    }
}

// A second call finds no host and does nothing. Apply must not follow, since the profile is gone.
void ScenePostFXRuntimeOverrides::Dispose() {
    if (host) {
        host->Get<PostVolume>()->SetEnabled(false);  // it ends only with the frame
        Destroy(host);
    }
    host = nullptr;
    profile = nullptr;
}
