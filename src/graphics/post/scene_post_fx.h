// Decides which post effects a scene draws: by the player's graphics settings, or by a rule for each quality level.
#pragma once

#include "foundation/events/subscriptions.h"
#include "graphics/post/scene_post_fx_runtime_overrides.h"
#include "graphics/quality/resolved_graphics_settings.h"

class Camera;
class LensFlare;

// What the settings and the scene's profile come to.
struct DrivenState {
    bool post = false;  // the camera has effects at all
    bool colorGrading = false, bloom = false, vignette = false, chromaticAberration = false, lensFlare = false;
    int bloomQuality = 1, lensFlareQuality = 1;
    bool antiAliasing = false;
    AntiAliasingMode antiAliasingMode = AntiAliasingMode::Off;
    bool depth = false;        // the camera copies its depth in every frame
    bool hdr = false;          // the camera draws light that can bloom
    bool lookOnly = false;     // it has them only for brightness or colour vision
    bool upscaleOnly = false;  // or only for the enlarging
    ColorVisionMode colorVision = ColorVisionMode::Off;
    float brightnessEV = 0;
};

class SkarvoltScenePostFX : public Component {
public:
    struct TierRule {
        std::string qualityLevelName;  // "Android - High"
        bool postProcessing = false;
        AntiAliasingMode antialiasing = AntiAliasingMode::Off;
        bool requiresDepthTexture = false;
        List<Ref<PostEffects>> volumes;  // that stay on
        List<Ref<Component>> behaviours;
    };

    List<Ref<PostEffects>> managedVolumes;
    List<Ref<Component>> managedBehaviours;  // empty: every lens flare, since the sun comes with the road
    List<Ref<Camera>> targetCameras;         // empty: all that do not draw over another
    bool drivenByGraphicsSettings = false;
    List<TierRule> rules;  // while it is not driven; a level without one has no effects
    Ref<ScenePostFXProfile_SO> sceneProfile;
    List<Ref<PostEffects>> lookVolumes;  // of the managed ones, those that stay on while it is driven; empty: all

    static Ref<SkarvoltScenePostFX> Active();  // the one that was enabled last
    const DrivenState& LastDriven() const { return driven; }
    Ref<PostOverrides> RuntimeOverrideProfile() const { return overrides ? overrides->Profile() : nullptr; }
    bool ExpectedPostProcessing() const { return Expected().post; }
    DrivenState Preview(const ResolvedGraphicsSettings& resolved, bool hdrCapable) const;

    void Apply();
    void ApplyDriven(const ResolvedGraphicsSettings& resolved);
    void ApplyToCamera(Camera& camera) const;
    void ReleaseDriven();

    void OnEnable();
    void Start() { Apply(); }
    void OnDisable();
    ~SkarvoltScenePostFX() override;

private:
    DrivenState Expected() const;
    TierRule CurrentRule() const;
    void ApplyRule();
    bool NeedsOverrides() const;
    void WriteOverrides();
    int OverrideLayer() const;
    void ApplyFlareRecipe(const Ref<LensFlare>& flare);
    List<Ref<Camera>> Cameras() const;
    List<Ref<Component>> Behaviours() const;
    void OnLegacyGraphicsEvent();
    void OnGraphicsStateChanged(ResolvedGraphicsSettings);

    DrivenState driven;
    bool hasDriven = false;
    std::optional<ScenePostFXRuntimeOverrides> overrides;
    std::vector<std::pair<Ref<LensFlare>, LensFlareRecipe>> flareOriginals;
    Subscriptions subscriptions{this};
};
