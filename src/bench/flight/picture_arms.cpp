#include "bench/flight/arms.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/pipeline.h"
#include "cars/paint/post_fx_runtime_state.h"
#include "engine/platform/counter.h"
#include "engine/render/camera.h"
#include "engine/render/lens_flare.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/text/words.h"
#include "graphics/post/scene_post_fx.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"

using Blur = CameraMotionBlurRuntime;
using Reflections = CarRealtimeReflectionSettings;

namespace {

void ApplyDrivenAll(const List<Ref<SkarvoltScenePostFX>>& adapters, const ResolvedGraphicsSettings& settings) {
    for (const Ref<SkarvoltScenePostFX>& effects : adapters)
        if (effects && effects->drivenByGraphicsSettings) effects->ApplyDriven(settings);
}

}  // namespace

Ref<LensFlare> FindSunFlare() {
    const List<Ref<LensFlare>> flares = Scenes::FindAll<LensFlare>();
    const auto ofSun = std::ranges::find_if(
        flares, [](const Ref<LensFlare>& flare) { return ContainsIgnoringCase(flare->object->name, "sun"); });
    return ofSun != flares.end() ? *ofSun : flares.empty() ? nullptr : flares.front();
}

void PictureArms::BeginArms() {
    armBase = GraphicsSettingsState::Current();
    adapters = Scenes::FindAll<SkarvoltScenePostFX>();
    if (std::exchange(armTouched, true)) return;
    appliedSpec.reset();
    sun = Light::Sun();
    sunShadows = sun ? sun->shadows : LightShadows::Off;
    armBaseMbLevel = Blur::Level;
    armSmoothing = Camera::Main()->smoothEdges;
}

// A spec adds to what the player has, and takes nothing from it.
void PictureArms::ApplyPost(const BenchArmSpec& spec) {
    ResolvedGraphicsSettings wanted = armBase;
    wanted.postMaster |= spec.Post;
    if (spec.Fxaa || spec.Smaa) wanted.antiAliasing = true, wanted.antiAliasingMode = AntiAliasingMode::FXAA;
    if (spec.Flare) wanted.lensFlare = true, wanted.lensFlareQuality = 1;
    if (spec.Bloom) wanted.bloom = true, wanted.bloomQuality = 1;
    ApplyDrivenAll(adapters, wanted);
    if (spec.Smaa) Camera::Main()->smoothEdges = EdgeSmoothing::TracedMedium;
}

void PictureArms::ApplyArmSpec(const BenchArmSpec& spec) {
    CameraMotionBlurBench::CurrentArm = spec.Name;
    if (!spec.SamePost(appliedSpec ? &*appliedSpec : nullptr)) ApplyPost(spec);
    if (sun) sun->shadows = spec.ShOff ? LightShadows::Off : sunShadows;
    Blur::ProbeSuppressed = spec.MbOff;
    Blur::Level = spec.MbLevel >= 1 ? spec.MbLevel : armBaseMbLevel;
    Reflections::DebugForceOff = spec.ReflOff;

    constexpr int kAsBuilt = 1;
    const int signs = spec.Sbag >= 0 || LowKnobs::SandbagMode < 0 ? spec.Sbag : kAsBuilt;
    if (signs >= 0 && signs != LowKnobs::SandbagMode) LowKnobs::SetSandbags(signs, true);
    appliedSpec = spec;
}

void PictureArms::RestoreArms() {
    if (!std::exchange(armTouched, false)) return;
    if (sun) sun->shadows = sunShadows;
    Blur::ProbeSuppressed = false;
    Blur::Level = armBaseMbLevel;
    Reflections::DebugForceOff = false;
    LowKnobs::ReleaseSandbags();
    if (GraphicsSettingsState::HasValue()) ApplyDrivenAll(adapters, GraphicsSettingsState::Current());
    if (const Ref<Camera> camera = Camera::Main()) camera->smoothEdges = armSmoothing;
    appliedSpec.reset();
}

std::string PictureArms::SunShadows() const { return sun ? ToText(sun->shadows) : "nosun"; }

std::string PictureArms::ArmCheck(int segment, int i, const BenchArmSpec& spec, const std::string& state) const {
    const Camera& camera = *Camera::Main();
    const Ref<LensFlare> flare = FindSunFlare();
    const auto last = [](std::string_view counter) { return Counter::Read(counter).value_or(0); };
    std::string text =
        Format("ARMCHK seg={0} i={1} arm={2} state={3} ", segment + 1, i, spec.Name, state.empty() ? "-" : state) +
        Format("post={0} aa={1} aaQ={2} allowHDR={3} ", camera.postEffects ? 1 : 0, BenchPipeline::AntiAliasing(camera),
               BenchPipeline::AntiAliasingQuality(camera), camera.hdr ? 1 : 0) +
        Format("depth={0} {1} rs={2:0.000} ", camera.depthTexture, BenchPipeline::AssetText(), Quality::Current().renderScale) +
        Format("flare={0} flareData={1} ", flare && flare->IsEnabled() ? 1 : 0,
               flare && flare->SharedMaterial() ? flare->SharedMaterial()->name : "-") +
        Format("flareSamples={0} bloomActive={1} ", flare ? flare->occlusionSamples : 0,
               PostFXRuntimeState::BloomActive() ? 1 : 0) +
        Format("shadows={0} mbSup={1} ", SunShadows(), Blur::ProbeSuppressed ? 1 : 0) +
        Format("mbLevel={0} mbEnabled={1} refl={2} ", Blur::Level.Value(), Blur::Enabled ? 1 : 0,
               Reflections::Enabled() ? Reflections::Level : 0) +
        Format("draws={0} setpass={1} verts={2} rt={3}", last("Draw Calls Count"), last("SetPass Calls Count"),
               last("Vertices Count"), last("Render Textures Bytes"));
    return LowKnobs::SandbagMode >= 0 ? text + " " + LowKnobs::SandbagArmText() : text;
}
