/*
 * Offers functions that note a group of settings now and return a WayBack, which puts that group
 * back when it is called. Picture, textures, clocks, load and paint can be kept and restored
 * separately. Only the picture is made of several smaller ways back, whose order matters. Scene
 * objects are held by Ref and tested again on the way back, since they may be gone by then.
 */
#include "bench/knobs/detail/ways_back.h"

#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/detail/overrides.h"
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
#include "graphics/scenery/texture_aniso_tier_cap.h"
#include "presentation/impacts/impact_fx_system.h"
#include "traffic/spawning/traffic_controller.h"

namespace {

// Costly things are applied again only when they differ.
template <class Overrides>
WayBack BackWhenOther(Overrides& place) {
    // The reference must stay valid until the way back is called. The comparison covers the whole
    // set of overrides, so one differing value is enough to write and apply them all.
    return [&place, was = place] {
        if (place == was) return;
        place = was;
        place.Apply();
    };
}

// What the heat takes off the render scale is no part of it, and goes on.
WayBack LevelBack() {
    // Lifting the reduction first lets Back copy the level as chosen. ApplyScale then puts the
    // reduction on again, so noting the level leaves the heat's effect in place.
    ThermalAutoScaler::RestoreScale();
    const WayBack back = Back(Quality::Current());
    ThermalAutoScaler::ApplyScale();
    return [=] {
        // The level is written while no reduction is applied; otherwise the scaler's next
        // RestoreScale could undo part of what was just written.
        ThermalAutoScaler::RestoreScale();
        back();
        ThermalAutoScaler::ApplyScale();
    };
}

WayBack CamerasBack() {
    struct Clip {
        Ref<VirtualCamera> camera;
        Lens lens;
    };
    std::vector<Clip> clips;
    for (const Ref<VirtualCamera>& camera : Scenes::FindAll<VirtualCamera>(true)) clips.push_back({camera, camera->lens});
    const Ref<Camera> main = Camera::Main();
    const float near = main ? main->near : 0, far = main ? main->far : 0;
    // Smooth edges are optional on the camera itself, so an empty value here can also be a real
    // one. The test of main below tells the two cases apart.
    const auto smoothEdges = main ? main->smoothEdges : std::nullopt;
    return [=] {
        if (main) {
            main->near = near;
            main->far = far;
            main->smoothEdges = smoothEdges;
        }
        for (const Clip& clip : clips) {
            if (!clip.camera) continue;
            // Only the near and far distances go back, one by one. Assigning the whole lens would
            // also undo other changes made to it in the meantime.
            clip.camera->lens.near = clip.lens.near;
            clip.camera->lens.far = clip.lens.far;
        }
    };
}

WayBack LightBack() {
    const Ref<Light> sun = Light::Sun();
    // Off is only a filler for a scene without a sun and is never written, as the same Ref is
    // tested below.
    const LightShadows shadows = sun ? sun->shadows : LightShadows::Off;
    const Ref<Environment> around = Environment::Holding();
    const float ownFog = around ? around->fogDensity : 0, leastFog = Quality::Fog().density;
    return [=] {
        if (sun) sun->shadows = shadows;
        if (around) around->fogDensity = ownFog;
        // This one belongs to the quality settings and not to a scene object, so it needs no test.
        Quality::Fog().density = leastFog;
    };
}

}  // namespace

WayBack PictureBack() {
    // Distant scenery and effects write to the cameras and the fog, which get their own values after them.
    const std::vector<WayBack> all = {LevelBack(), BackWhenOther(VistaKnobs::Now), BackWhenOther(PostKnobs::Now), CamerasBack(),
                                      LightBack()};
    // The lambda holds its own copy of the list and can be called more than once.
    return [=] {
        for (const WayBack& one : all) one();
    };
}

WayBack TexturesBack() {
    const int mip = TextureDetail::MipLimit(), aniso = TextureAnisoTierCap::AppliedLevel();
    const bool streams = TextureStreaming::IsActive(), pins = MipStreamingBudget::PinReflectionSources;
    const bool hasBudget = MipStreamingBudget::Enabled;
    const float budget = TextureStreaming::BudgetMB, k = MipStreamingBudget::K, bias = MipStreamingBudget::MipBias;
    // Everything was read above and is held by value, so changes made after the call do not reach
    // these copies.
    return [=] {
        TextureDetail::SetMipLimit(mip);
        MipStreamingBudget::SetPin(pins, "restore");
        MipStreamingBudget::Configure(hasBudget, k, bias, "restore");
        TextureStreaming::SetActive(streams);
        TextureStreaming::BudgetMB = budget;
        // Zero is a level that can be put back, while a negative one is left alone. Comparing with
        // the present level avoids going to the renderers for nothing.
        if (aniso >= 0 && aniso != TextureAnisoTierCap::AppliedLevel()) TextureAnisoTierCap::ApplyLevelFromSceneRenderers(aniso);
    };
}

WayBack ClocksBack() {
    return [fps = Time::TargetFrameRate(), longest = Time::LongestDelta()] {
        Time::SetTargetFrameRate(fps);
        Time::SetLongestDelta(longest);
    };
}

// A capped model or an empty road would spoil what is measured next.
WayBack LoadBack() {
    // The controller is looked up once, now. One that appears in a later scene is not touched by
    // this way back.
    const Ref<TrafficController> traffic = Scenes::FindFirst<TrafficController>();
    return [=, drives = traffic && traffic->trafficEnabled, cap = ModelQualityCap::Cap, signs = LowKnobs::SandbagMode,
            noImpacts = ImpactFxSystem::BenchDisabled()] {
        if (traffic && traffic->trafficEnabled != drives) traffic->ToggleTraffic(drives);
        if (ModelQualityCap::Cap != cap) ModelQualityCap::Apply(cap, LowKnobs::IsCarLod);
        // If no sandbag mode is set at present, nothing happens here, whatever was remembered.
        // Otherwise a remembered mode below zero is passed as 1.
        if (LowKnobs::SandbagMode >= 0) LowKnobs::SetSandbags(signs < 0 ? 1 : signs, false);
        ImpactFxSystem::SetBenchDisabled(noImpacts);
    };
}

WayBack PaintBack() {
    return [arm = CarPaintKnob::Mode, coat = CarPaintPresets::DebugCoatF0Extra()] {
        if (CarPaintPresets::DebugCoatF0Extra() != coat) CarPaintPresets::SetDebugCoatF0Extra(coat);
        // The coat is already back at this point, so leaving early only skips the paint mode.
        if (CarPaintKnob::Mode == arm) return;
        if (arm) CarPaintKnob::Apply(*arm);
        else CarPaintKnob::Restore();
    };
}
