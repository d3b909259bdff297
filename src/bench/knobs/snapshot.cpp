/*
 * Copies the settings that a benchmark may change and later writes them back. Each helper reads
 * its values the moment it is called and returns a function that holds the copies. Capture
 * collects these functions in a list, and Restore runs them from first to last. The order counts,
 * since some steps write to things that a later step sets to its own value. Settings are held by
 * reference and scene objects by Ref, which is tested again before it is written to.
 */
#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/detail/overrides.h"
#include "bench/knobs/detail/remembered.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/model_quality_cap.h"
#include "cars/paint/car_paint_presets.h"
#include "engine/camera/virtual_camera.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/texture.h"
#include "engine/render/texture_streaming.h"
#include "graphics/adaptation/mip_streaming_budget.h"
#include "graphics/adaptation/thermal_auto_scaler.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "graphics/road_reflections/track_reflection_driver.h"
#include "graphics/scenery/texture_aniso_tier_cap.h"
#include "presentation/impacts/impact_fx_system.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"
#include "traffic/spawning/traffic_controller.h"

using Blur = CameraMotionBlurRuntime;
using Mirror = CockpitMirrorSettings;
using Reflections = CarRealtimeReflectionSettings;
using Track = TrackReflectionDriver;

namespace {

// How a value comes back, for everything that can simply be written.
template <class T>
std::function<void()> Back(T& place) {
    // The place is held by reference and only its value is copied, so whatever is passed in has to
    // outlive the returned function.
    return [&place, was = place] { place = was; };
}
template <class T>
std::function<void()> Back(WatchedSetting<T>& place) {
    // This overload keeps the plain value instead of a copy of the whole setting, and writes it
    // back through the setting's own assignment.
    return [&place, was = place.Value()] { place = was; };
}
// Costly things are applied again only when they differ.
template <class Overrides>
std::function<void()> BackWhenOther(Overrides& place) {
    // The old values must be in place before Apply, which takes no arguments. When nothing
    // changed, neither the assignment nor Apply runs.
    return [&place, was = place] {
        if (place == was) return;
        place = was;
        place.Apply();
    };
}

// What the heat takes off the render scale is no part of it, and goes on.
std::function<void()> PipelineBack() {
    // The copy is taken between RestoreScale and ApplyScale, so it holds the level without the
    // reduction. Copied as it stands, a reduced scale would come back as if it were the chosen
    // one.
    ThermalAutoScaler::RestoreScale();
    const std::function<void()> back = Back(Quality::Current());
    ThermalAutoScaler::ApplyScale();
    return [=] {
        // Writing back needs the same bracket: the reduction is lifted, the old level written, and
        // the reduction of that later moment put on top.
        ThermalAutoScaler::RestoreScale();
        back();
        ThermalAutoScaler::ApplyScale();
    };
}

std::function<void()> CamerasBack() {
    struct Clip {
        Ref<VirtualCamera> camera;
        Lens lens;
    };
    std::vector<Clip> clips;
    // The whole lens is copied here, but only its near and far distances are written back. What
    // else has changed in a lens since then stays.
    for (const Ref<VirtualCamera>& camera : Scenes::FindAll<VirtualCamera>(true)) clips.push_back({camera, camera->lens});
    const Ref<Camera> main = Camera::Main();
    // The zeros only fill the variables when there is no main camera. They never reach a camera,
    // because the function below tests the same Ref.
    const float near = main ? main->near : 0, far = main ? main->far : 0;
    const auto smoothEdges = main ? main->smoothEdges : std::nullopt;
    return [=] {
        if (main) {
            main->near = near;
            main->far = far;
            main->smoothEdges = smoothEdges;
        }
        for (const Clip& clip : clips) {
            // A camera may have gone between capture and restore, and its clip is then passed
            // over.
            if (!clip.camera) continue;
            clip.camera->lens.near = clip.lens.near;
            clip.camera->lens.far = clip.lens.far;
        }
    };
}

std::function<void()> LightBack() {
    const Ref<Light> sun = Light::Sun();
    const LightShadows shadows = sun ? sun->shadows : LightShadows::Off;
    const Ref<Environment> around = Environment::Holding();
    // There are two fog densities: that of the scene's environment and that in the quality
    // settings. Both are kept, as the second exists even where no environment was found.
    const float ownFog = around ? around->fogDensity : 0, leastFog = Quality::Fog().density;
    return [=] {
        if (sun) sun->shadows = shadows;
        if (around) around->fogDensity = ownFog;
        Quality::Fog().density = leastFog;
    };
}

std::function<void()> TexturesBack() {
    // These values are read now and not inside the function, which would otherwise find the
    // changed ones.
    const int mip = TextureDetail::MipLimit(), aniso = TextureAnisoTierCap::AppliedLevel();
    const bool streams = TextureStreaming::IsActive(), pins = MipStreamingBudget::PinReflectionSources;
    const bool hasBudget = MipStreamingBudget::Enabled;
    const float budget = TextureStreaming::BudgetMB, k = MipStreamingBudget::K, bias = MipStreamingBudget::MipBias;
    return [=] {
        TextureDetail::SetMipLimit(mip);
        MipStreamingBudget::SetPin(pins, "restore");
        MipStreamingBudget::Configure(hasBudget, k, bias, "restore");
        TextureStreaming::SetActive(streams);
        TextureStreaming::BudgetMB = budget;
        // A level below zero is not put back, and an equal one is skipped, so the scene's
        // renderers are only involved when the level really differs.
        if (aniso >= 0 && aniso != TextureAnisoTierCap::AppliedLevel()) TextureAnisoTierCap::ApplyLevelFromSceneRenderers(aniso);
    };
}

std::function<void()> ClocksBack() {
    // The two captures are evaluated when the lambda is made, so they hold the values of the
    // capture and not those of the restore.
    return [fps = Time::TargetFrameRate(), longest = Time::LongestDelta()] {
        Time::SetTargetFrameRate(fps);
        Time::SetLongestDelta(longest);
    };
}

// A capped model or an empty road would spoil what is measured next.
std::function<void()> LoadBack() {
    const Ref<TrafficController> traffic = Scenes::FindFirst<TrafficController>();
    // Without a traffic controller this is false, but it is then not used either, as the restore
    // tests the controller first.
    return [=, drives = traffic && traffic->trafficEnabled, cap = ModelQualityCap::Cap, signs = LowKnobs::SandbagMode,
            noImpacts = ImpactFxSystem::BenchDisabled()] {
        if (traffic && traffic->trafficEnabled != drives) traffic->ToggleTraffic(drives);
        if (ModelQualityCap::Cap != cap) ModelQualityCap::Apply(cap, LowKnobs::IsCarLod);
        // The test looks at the present mode, not the remembered one: below zero nothing is done.
        // With -1 remembered and 2 now, SetSandbags gets 1; with 0 remembered and 2 now, it gets
        // 0.
        if (LowKnobs::SandbagMode >= 0) LowKnobs::SetSandbags(signs < 0 ? 1 : signs, false);
        ImpactFxSystem::SetBenchDisabled(noImpacts);
    };
}

std::function<void()> PaintBack() {
    return [arm = CarPaintKnob::Mode, coat = CarPaintPresets::DebugCoatF0Extra()] {
        // The coat comes before the test of the arm, because that test leaves the function when
        // the arm is unchanged, and a changed coat would then stay.
        if (CarPaintPresets::DebugCoatF0Extra() != coat) CarPaintPresets::SetDebugCoatF0Extra(coat);
        if (CarPaintKnob::Mode == arm) return;
        // An empty arm means that no paint mode was set at capture, so the knob is restored
        // instead of being applied with a value.
        if (arm) CarPaintKnob::Apply(*arm);
        else CarPaintKnob::Restore();
    };
}

}  // namespace

LowKnobs::Snapshot LowKnobs::Snapshot::Capture() {
    Snapshot all;
    // A braced list is evaluated from left to right, so the values are read in the same order in
    // which they are written back. A new step that writes to cameras or fog belongs before
    // CamerasBack and LightBack.
    all.steps = {
        TexturesBack(),
        ClocksBack(),
        PipelineBack(),
        // These write to the cameras and the fog, which get their own values after them.
        BackWhenOther(VistaKnobs::Now),
        BackWhenOther(PostKnobs::Now),
        CamerasBack(),
        LightBack(),
        Back(Reflections::DebugFacesPerFrame),
        Back(Reflections::DebugFramesPerFace),
        Back(Reflections::DebugResolution),
        Back(Reflections::DebugSkipFaces),
        Back(Reflections::DebugBonnetOff),
        Back(Reflections::DebugBonnetSky),
        Back(Reflections::DebugVehiclesOverride),
        Back(Reflections::DebugShareRadius),
        Back(Reflections::DebugFarClip),
        Back(Reflections::DebugLevelOverride),
        Back(Mirror::DebugFrameInterval),
        Back(Mirror::DebugResolutionScale),
        Back(Blur::SamplesOverride),
        Back(Blur::BlurDownsampleOverride),
        Back(Blur::Enabled),
        LoadBack(),
        Back(RememberedKnobs::Now),
        Back(ProbeTextureKnob::Mode),
        Back(Track::DebugSetLevel),
        Back(Track::DebugMode),
        Back(Track::DebugResolution),
        Back(Track::DebugRate),
        Back(Track::DebugWindow),
        Back(Track::DebugResidentAll),
        Back(Track::DebugLogInterval),
        Back(Track::DebugLogEvents),
        PaintBack(),
    };
    return all;
}

void LowKnobs::Snapshot::Restore() const {
    // The steps are not used up by running, so one snapshot can be restored several times.
    for (const auto& step : steps) step();
}
