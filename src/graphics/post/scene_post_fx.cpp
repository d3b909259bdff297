/*
 * Turns the graphics settings, or a rule for the quality level, into switches on volumes,
 * behaviours and cameras. Enabling subscribes to the changes and applies once; each later event
 * goes through Apply, which picks one of the two ways. On the driven way Preview works out the
 * state without touching the scene, and ApplyDriven stores it before the override and flare
 * writers read it. Disabling gives the flares their own values back and disposes of the overrides.
 */
#include "graphics/post/scene_post_fx.h"

#include "cars/paint/post_fx_runtime_state.h"
#include "engine/objects/scene.h"
#include "engine/render/camera.h"
#include "engine/render/lens_flare.h"
#include "engine/render/material.h"
#include "engine/render/quality.h"
#include "foundation/events/common.h"
#include "graphics/post/color_vision_matrices.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/quality/graphics_settings_resolver.h"

using PostFX = SkarvoltScenePostFX;

DESCRIBE_ENUM(EffectPolicy, FollowSettings, SceneOwned, Never);
DESCRIBE(BloomRecipe) {
    FIELD(filter);
    FIELD(downscale);
    FIELD(highQualityFiltering);
    FIELD(maxIterations);
}
DESCRIBE(LensFlareRecipe) {
    FIELD(occlusionSampleCount);
    FIELD(data);
}
DESCRIBE(ScenePostFXProfile_SO) {
    FIELD(colorGrading);
    FIELD(bloom);
    FIELD(vignette);
    FIELD(chromaticAberration);
    FIELD(lensFlare);
    FIELD(overrideBloomRecipes);
    FIELD(bloomRecipes);
    FIELD(overrideLensFlareRecipes);
    FIELD(lensFlareRecipes);
    FIELD(lensFlareNeedsDepth);
}
DESCRIBE(SkarvoltScenePostFX::TierRule) {
    FIELD(qualityLevelName);
    FIELD(postProcessing);
    FIELD(antialiasing);
    FIELD(requiresDepthTexture);
    FIELD(volumes);
    FIELD(behaviours);
}
DESCRIBE(SkarvoltScenePostFX) {
    FIELD(managedVolumes);
    FIELD(managedBehaviours);
    FIELD(targetCameras);
    FIELD(drivenByGraphicsSettings);
    FIELD(rules);
    FIELD(sceneProfile);
    FIELD(lookVolumes);
}

namespace {

// Raw pointers in the order of enabling, the last being the active one. An object must leave the
// list before it is gone.
[[clang::no_destroy]] std::vector<PostFX*> instances;

// The quality level may have been forced past the settings: then its own row holds.
ResolvedGraphicsSettings ResolveCurrent() {
    constexpr int kMedium = 2;
    const int tier = GraphicsQualityLevels::CurrentTier();
    // An unknown tier, or one that agrees with the settings, takes them as they are. With settings
    // at level 3 and the quality forced to 1, row 1 is resolved afresh.
    if (GraphicsSettingsState::HasValue() && (tier < 0 || tier == GraphicsSettingsState::Current().qualityLevel))
        return GraphicsSettingsState::Current();
    return GraphicsSettingsResolver::Resolve(GraphicsTierMatrix_SO::Load(), {.qualityLevel = tier < 0 ? kMedium : tier});
}

void WriteCamera(Camera& camera, bool effects, AntiAliasingMode mode, bool depth) {
    using enum EdgeSmoothing;
    // The mode's number is the index, so the entries must follow the order of AntiAliasingMode; a
    // number past the end throws.
    constexpr std::array kByMode = {Off, Blur, TracedLow, TracedMedium, TracedHigh};
    camera.postEffects = effects;
    camera.smoothEdges = effects ? kByMode.at(static_cast<size_t>(mode)) : Off;
    // Without a need for depth the choice goes back to the pipeline, which may still have it on.
    camera.depthTexture = effects && depth ? DepthTextureOption::On : DepthTextureOption::UsePipelineSettings;
}

void WriteCamera(Camera& camera, const PostFX::TierRule& rule) {
    WriteCamera(camera, rule.postProcessing, rule.antialiasing, rule.requiresDepthTexture);
}

void WriteCameraDriven(Camera& camera, const DrivenState& state) {
    WriteCamera(camera, state.post, state.antiAliasingMode, state.depth);
    camera.hdr = state.hdr;
}

void Give(LensFlare& flare, const LensFlareRecipe& recipe) {
    flare.occlusionSamples = std::max(recipe.occlusionSampleCount, 1);
    // A recipe without data changes only the sample count and leaves the present material.
    if (recipe.data && recipe.data != flare.SharedMaterial()) flare.SetSharedMaterials({recipe.data});
}

}  // namespace

Ref<PostFX> PostFX::Active() { return instances.empty() ? nullptr : instances.back(); }

DrivenState PostFX::Preview(const ResolvedGraphicsSettings& wanted, bool hdrCapable) const {
    const auto allows = [this](EffectPolicy ScenePostFXProfile_SO::*policy, bool chosen) {
        return ScenePostFXProfile_SO::Allows(sceneProfile ? *sceneProfile.*policy : EffectPolicy::FollowSettings, chosen);
    };
    // With the master switch off, brightness or colour vision can still ask for a look pass. That
    // pass allows grading and vignette, while bloom, aberration, flares and anti-aliasing need the
    // master.
    const bool master = wanted.postMaster, look = master || wanted.NeedsLookPass();
    DrivenState state;
    state.post = look || wanted.fsrUpscaler;
    state.lookOnly = look && !master;
    // With the master off, no look pass and the FSR upscaler on, post and upscaleOnly are true,
    // and hdr stays false.
    state.upscaleOnly = state.post && !look;
    state.colorGrading = look && allows(&ScenePostFXProfile_SO::colorGrading, wanted.colorGrading);
    state.vignette = look && allows(&ScenePostFXProfile_SO::vignette, wanted.vignette);
    state.bloom = master && hdrCapable && allows(&ScenePostFXProfile_SO::bloom, wanted.bloom);
    state.chromaticAberration = master && allows(&ScenePostFXProfile_SO::chromaticAberration, wanted.chromaticAberration);
    state.lensFlare = master && allows(&ScenePostFXProfile_SO::lensFlare, wanted.lensFlare);
    state.depth = state.lensFlare && (!sceneProfile || sceneProfile->lensFlareNeedsDepth);
    state.hdr = look;
    state.antiAliasing = master && wanted.antiAliasing;
    // Anti-aliasing that is on with mode Off becomes FXAA. This relies on Off coming before FXAA
    // in the enum.
    if (state.antiAliasing) state.antiAliasingMode = std::max(wanted.antiAliasingMode, AntiAliasingMode::FXAA);
    // Qualities outside the range take the nearest recipe number: 0 becomes 1 and 5 becomes 3.
    state.bloomQuality = std::clamp(wanted.bloomQuality, 1, 3);
    state.lensFlareQuality = std::clamp(wanted.lensFlareQuality, 1, 2);
    state.colorVision = wanted.colorVision;
    state.brightnessEV = wanted.BrightnessEV();
    return state;
}

// Before the first driven pass there is no stored state, so one is worked out on the spot and not
// kept.
DrivenState PostFX::Expected() const { return hasDriven ? driven : Preview(ResolveCurrent(), Quality::Current().hdr); }

void PostFX::Apply() {
    if (drivenByGraphicsSettings) ApplyDriven(ResolveCurrent());
    else ApplyRule();
}

void PostFX::ApplyDriven(const ResolvedGraphicsSettings& resolved) {
    // Everything below reads this member, directly or through the methods it calls, so it is
    // filled first.
    driven = Preview(resolved, Quality::Current().hdr);
    hasDriven = true;
    // Volumes stay off when the effects are there only for upscaling, as no look is wanted then.
    for (const Ref<PostEffects>& volume : managedVolumes)
        if (volume)
            volume->SetEnabled(driven.post && !driven.upscaleOnly && (lookVolumes.empty() || lookVolumes.Contains(volume)));
    for (const Ref<Component>& behaviour : Behaviours()) {
        const Ref<LensFlare> flare = behaviour.As<LensFlare>();
        // A flare follows its own switch, any other behaviour follows the effects as a whole.
        if (behaviour) behaviour->SetEnabled(flare ? driven.lensFlare : driven.post);
        if (flare) ApplyFlareRecipe(flare);
    }
    // The layer is made at the first need and then kept, so later passes only rewrite its values.
    if (NeedsOverrides() && !overrides) overrides.emplace(OverrideLayer());
    WriteOverrides();
    for (const Ref<Camera>& camera : Cameras()) WriteCameraDriven(*camera, driven);
    PostFXRuntimeState::Publish(driven.bloom);
}

// A look that it does not manage stays on without effects, and the camera of a photo or a card would show it.
bool PostFX::NeedsOverrides() const { return driven.post || managedVolumes.empty(); }

// Also whenever the scene's look changes, since brightness counts from its exposure and the sky comes with the road.
void PostFX::WriteOverrides() {
    // The look can change before a driven pass has made the overrides; then there is nothing to
    // write.
    if (!overrides || !NeedsOverrides()) return;
    const bool corrects = driven.colorVision != ColorVisionMode::Off;
    // The scene's exposure is given in stops from the usual one: twice as much gives 1, half as
    // much gives -1. Without a profile no bloom recipe is passed, and without a correction no
    // colour matrix.
    overrides->Apply({
        .colorGrading = driven.colorGrading,
        .bloom = driven.bloom,
        .vignette = driven.vignette,
        .chromaticAberration = driven.chromaticAberration,
        .bloomRecipe = sceneProfile ? sceneProfile->TryGetBloomRecipe(driven.bloomQuality) : std::nullopt,
        .sceneExposure = std::log2(PostEffects::Current().exposure / PostSettings::kUsualExposure),
        .brightnessEV = driven.brightnessEV,
        .colorVision = corrects ? std::optional(ColorVisionMatrices::ForGrading(driven.colorVision, false)) : std::nullopt,
    });
}

int PostFX::OverrideLayer() const {
    // The first volume that still exists decides, and without one the layer of this object does.
    for (const Ref<PostEffects>& volume : lookVolumes.empty() ? managedVolumes : lookVolumes)
        if (volume) return volume->object->layer;
    return object->layer;
}

void PostFX::ApplyFlareRecipe(const Ref<LensFlare>& flare) {
    // The flare's own values are noted once, before the first recipe touches it. Later calls find
    // that entry, so a recipe is never mistaken for the original.
    auto original = std::ranges::find(flareOriginals, flare, &decltype(flareOriginals)::value_type::first);
    if (original == flareOriginals.end())
        original = flareOriginals.emplace(original, flare, LensFlareRecipe{flare->occlusionSamples, flare->SharedMaterial()});
    // The original goes in first, so that a quality without a recipe, or a recipe without data,
    // does not keep what the last quality left behind.
    Give(*flare, original->second);
    if (const auto recipe = sceneProfile ? sceneProfile->TryGetLensFlareRecipe(driven.lensFlareQuality) : std::nullopt)
        Give(*flare, *recipe);
}

void PostFX::ReleaseDriven() {
    if (overrides) overrides->Dispose();
    overrides.reset();
    // The exchange empties the list while the loop walks the old entries, so a later driven pass
    // notes the originals anew.
    for (const auto& [flare, original] : std::exchange(flareOriginals, {}))
        if (flare) Give(*flare, original);
    // A component that was never driven has published nothing and must not clear what another one
    // did.
    if (!std::exchange(hasDriven, false)) return;
    const auto isDriving = [](const PostFX* other) { return other->drivenByGraphicsSettings && other->hasDriven; };
    // The published state is shared by all instances. This one no longer counts, since its flag
    // has just been dropped, so the state is cleared only when no other is driving.
    if (std::ranges::none_of(instances, isDriving)) PostFXRuntimeState::Clear();
}

PostFX::TierRule PostFX::CurrentRule() const {
    const std::string& level = Quality::Current().name;
    const int tier = GraphicsQualityLevels::TierOf(level);
    // The exact name wins. Failing that, the first rule whose name belongs to the same tier is
    // taken, and a level without a tier skips that search.
    auto rule = std::ranges::find(rules, level, &TierRule::qualityLevelName);
    if (rule == rules.end() && tier >= 0)
        rule = std::ranges::find(rules, tier,
                                 [](const TierRule& one) { return GraphicsQualityLevels::TierOf(one.qualityLevelName); });
    // The default rule has everything off.
    return rule == rules.end() ? TierRule() : *rule;
}

void PostFX::ApplyRule() {
    const TierRule rule = CurrentRule();
    // A volume that the rule does not list is switched off, even when the rule allows effects.
    for (const Ref<PostEffects>& volume : managedVolumes)
        if (volume) volume->SetEnabled(rule.postProcessing && rule.volumes.Contains(volume));
    for (const Ref<Component>& behaviour : managedBehaviours)
        if (behaviour) behaviour->SetEnabled(rule.postProcessing && rule.behaviours.Contains(behaviour));
    for (const Ref<Camera>& camera : Cameras()) WriteCamera(*camera, rule);
}

// Writes one camera that the caller chooses, without the filter of Cameras and without touching
// volumes or flares.
void PostFX::ApplyToCamera(Camera& camera) const {
    if (drivenByGraphicsSettings) WriteCameraDriven(camera, Expected());
    else WriteCamera(camera, CurrentRule());
}

// Cameras that draw into a texture, such as mirrors, have their owners' word on effects.
List<Ref<Camera>> PostFX::Cameras() const {
    List<Ref<Camera>> cameras = targetCameras.empty() ? Scenes::FindAll<Camera>(true) : targetCameras;
    // A list set by hand loses only its null entries, so a camera with a texture target that is
    // named there does get the effects. The other conditions hold only for cameras found in the
    // scenes.
    std::erase_if(cameras, [this](const Ref<Camera>& camera) {
        return !camera || (targetCameras.empty() &&
                           (camera->target || camera->kind != CameraKind::Game || camera->clear >= ClearMode::Depth));
    });
    return cameras;
}

List<Ref<Component>> PostFX::Behaviours() const {
    List<Ref<Component>> behaviours = managedBehaviours;
    // Flares are searched for only when nothing is listed; one listed behaviour is enough to leave
    // the others alone.
    if (behaviours.empty())
        for (const Ref<LensFlare>& flare : Scenes::FindAll<LensFlare>(true)) behaviours.push_back(flare);
    return behaviours;
}

void PostFX::OnLegacyGraphicsEvent() {
    if (!drivenByGraphicsSettings) Apply();
}

// The value that comes with the event is ignored: Apply resolves again and so heeds a quality
// level that differs from the settings.
void PostFX::OnGraphicsStateChanged(ResolvedGraphicsSettings) {
    if (drivenByGraphicsSettings) Apply();
}

void PostFX::OnEnable() {
    instances.push_back(this);
    subscriptions.Add(Quenbrel::Common::EventManager::OnGraphicsSettingChanged, Bind<&PostFX::OnLegacyGraphicsEvent>(this));
    subscriptions.Add(GraphicsSettingsState::Changed, Bind<&PostFX::OnGraphicsStateChanged>(this));
    subscriptions.Add(PostEffects::OnCurrentChanged, Bind<&PostFX::WriteOverrides>(this));
    // The subscriptions tell only of later changes, so the present state is applied here.
    Apply();
}

// The order matters: without subscriptions no event can apply the state again during the release,
// and once off the list this object is not among those asked whether they still drive.
void PostFX::OnDisable() {
    subscriptions.Clear();
    std::erase(instances, this);
    ReleaseDriven();
}

// Covers destruction without a preceding OnDisable; if the entry is already gone, nothing happens.
PostFX::~SkarvoltScenePostFX() { std::erase(instances, this); }
