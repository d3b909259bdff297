#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/detail/overrides.h"
#include "bench/knobs/detail/remembered.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/pipeline.h"
#include "cars/paint/car_paint_properties.h"
#include "engine/render/camera.h"
#include "engine/render/cube_texture.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/texture.h"
#include "engine/render/texture_streaming.h"
#include "graphics/adaptation/mip_streaming_budget.h"
#include "graphics/post/scene_post_fx.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "graphics/road_reflections/track_reflection_driver.h"
#include "graphics/scenery/texture_aniso_tier_cap.h"
#include "presentation/impacts/impact_fx_system.h"
#include "presentation/player_reflections/car_realtime_reflection.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"
#include "presentation/player_reflections/reflection_profile.h"

using Blur = CameraMotionBlurRuntime;
using Budget = MipStreamingBudget;
using Mirror = CockpitMirrorSettings;
using Reflections = CarRealtimeReflectionSettings;

namespace {

int Bit(bool on) { return on ? 1 : 0; }

std::string CameraText() {
    const Ref<Camera> camera = Camera::Main();
    return Format(Culture::Device(), "far={0:0} near={1:0.00} fogD={2:0.00000} fogFar={3:0.000} ", camera ? camera->far : -1,
                  camera ? camera->near : -1, BenchPipeline::FogDensity(), FogAtFar(camera));
}

std::string PipelineText() {
    const QualityLevel& level = Quality::Current();
    return Format(Culture::Device(), "shRes={0} shDist={1:0} shCasc={2} softOk={3} rs={4:0.00} msaa={5} up={6} stpOk=- pipe={7} ",
                  level.shadowSize, level.shadowDistance, level.shadowCascades, Bit(level.softShadows), level.renderScale,
                  level.samples, BenchPipeline::UpscalingFilter(), BenchPipeline::Name());
}

std::string SunAndEdgesText() {
    const Light* sun = Light::Sun();
    const Ref<Camera> camera = Camera::Main();
    return Format("sun={0} aa={1} ", sun ? ToText(sun->shadows) : "-",
                  camera ? BenchPipeline::AntiAliasing(*camera) + "/" + BenchPipeline::AntiAliasingQuality(*camera) : "-");
}

std::string ReflectionText() {
    const Ref<CarRealtimeReflection>& active = Reflections::Active;
    if (!active || !active->Cube()) return "refl=off";
    const ReflectionLevelSettings row = active->CurrentLevel();
    const int fps = Time::TargetFrameRate() < 1 ? 60 : Time::TargetFrameRate();
    return Format(Culture::Device(), "refl=fpf{0}/every{1}/res{2}/far{3:0} reflHz={4:0.0} bon={5} rveh={6} rshare={7:0}/{8}of{9}",
                  row.facesPerFrame, row.framesPerFace, active->Cube()->Width(), row.farClip,
                  active->profile ? active->profile->RefreshHz(row, static_cast<float>(fps)) : -1, Bit(active->Bonnet()),
                  Bit(active->ReflectsVehicles), Reflections::DebugShareRadius.Value(), active->SharedRendererCount,
                  active->ShareCandidateCount());
}

std::string CoatAndTrackText() {
    const PropertyValues::Value* coat = ShaderGlobals::Values().Find(CarPaintProperties::CarPaintCoatF0Extra);
    const Ref<TrackReflectionDriver>& driver = TrackReflectionDriver::Active;
    return Format(Culture::Device(), " coatF0x={0:0.00} {1} ", coat ? coat->number.x : 0,
                  driver ? driver->StateText() : "trk=nodriver");
}

std::string MirrorText() {
    const Ref<RenderTarget> target = Mirror::ActiveCamera ? Mirror::ActiveCamera->target : nullptr;
    return Format("mirInt={0} mirRT={1} ", Mirror::DebugFrameInterval < 1 ? 2 : Mirror::DebugFrameInterval.Value(),
                  target ? Format("{0}x{1}", target->Width(), target->Height()) : "-");
}

std::string PostText() {
    for (const Ref<SkarvoltScenePostFX>& effects : Scenes::FindAll<SkarvoltScenePostFX>()) {
        if (!effects->drivenByGraphicsSettings) continue;
        const DrivenState& now = effects->LastDriven();
        return Format(Culture::Device(), "post={0} flare={1} bloom={2} cg={3} vig={4} lo={5} uo={6} cv={7} briEV={8:0.0}",
                      Bit(now.post), Bit(now.lensFlare), Bit(now.bloom), Bit(now.colorGrading), Bit(now.vignette),
                      Bit(now.lookOnly), Bit(now.upscaleOnly), now.colorVision, now.brightnessEV);
    }
    return "post=na";
}

std::string StreamText() {
    const TextureStreaming::Figures& now = TextureStreaming::Now();
    const auto inMB = [](int64_t bytes) { return static_cast<double>(bytes) / (1 << 20); };
    const double desired = inMB(now.desired);
    const double target = TextureStreaming::IsActive() ? std::min<double>(desired, TextureStreaming::BudgetMB) : inMB(now.total);
    return Format("tsb={0}/{1:0} tsr={2} tsN={3} tsLoading=0 ", Bit(TextureStreaming::IsActive()), TextureStreaming::BudgetMB,
                  RememberedKnobs::Now.tsRed, now.textures) +
           Format(Culture::Device(),
                  "tsCurMB={0:0.0} tsDesMB={1:0.0} tsTargetMB={2:0.0} tsNonStreamMB={3:0.0} tsTotalMB={4:0.0} ",
                  inMB(now.current), desired, target, inMB(now.nonStreaming), inMB(now.total)) +
           Format(Culture::Device(), "msf={0}/{1:0.00} msb={2:0.0} msp={3} msfWhy={4}", Bit(Budget::Enabled), Budget::K,
                  Budget::MipBias, Bit(Budget::PinReflectionSources), Budget::LastReason());
}

}  // namespace

void LowKnobs::SetReflectionGlassOff(bool off) { Reflections::DebugGlassOff = off; }
void LowKnobs::RenderReflectionCube() {
    if (Reflections::Active) Reflections::Active->RenderFullCube();
}

std::string LowKnobs::Readback() {
    const QualityLevel& level = Quality::Current();
    return Format(Culture::Device(), "mip={0} skin={1} fps={2} maxLOD={3} lodBias={4:0.00} ", TextureDetail::MipLimit(),
                  RememberedKnobs::Now.skin, Time::TargetFrameRate(), level.maximumLod, level.lodBias) +
           CameraText() + PipelineText() + SunAndEdgesText() +
           Format("aniso={0} anisoN={1} ", TextureAnisoTierCap::AppliedLevel(), TextureAnisoTierCap::LastChangedCount()) +
           ReflectionText() + CoatAndTrackText() + MirrorText() +
           Format("mbS={0} mbDS={1} mbTierDS={2} mbDrawnDS={3} ", Blur::SamplesPerSide(), Blur::BlurDownsampleOverride.Value(),
                  Blur::TierBlurDownsample.Value(), Blur::LastBlurDownsample) +
           Format("mbOn={0} reflLvl={1}/{2} {3} sbag={4} lst={5} ", Bit(Blur::Enabled), Reflections::Level,
                  Bit(Reflections::Enabled()), PostText(), SandbagMode, RememberedKnobs::Now.lst) +
           Format(Culture::Device(), "maxDt={0:0.0000} fixedDt={1:0.0000} {2} {3} ifx={4}", Time::LongestDelta(),
                  Time::PhysicsDelta(), StreamText(), CarPaintKnob::ReadbackText(), Bit(!ImpactFxSystem::BenchDisabled()));
}
