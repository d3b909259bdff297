#include "bench/knobs/low_knobs.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/detail/overrides.h"
#include "bench/knobs/detail/remembered.h"
#include "bench/knobs/model_quality_cap.h"
#include "cars/paint/car_paint_presets.h"
#include "engine/app/loop.h"
#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/lod_group.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/render/texture_streaming.h"
#include "engine/services/device.h"
#include "engine/text/words.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/adaptation/mip_streaming_budget.h"
#include "graphics/adaptation/thermal_auto_scaler.h"
#include "graphics/quality/auto_graphic_settings_manager.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "graphics/reflections/track_reflection_driver.h"
#include "graphics/scenery/texture_aniso_tier_cap.h"
#include "presentation/impacts/impact_fx_system.h"
#include "presentation/reflection/car_realtime_reflection_settings.h"
#include "presentation/reflection/cockpit_mirror_settings.h"
#include "traffic/car/traffic_car.h"
#include "vehicle/core/car_controller.h"

using Bench = CameraMotionBlurBench;
using Blur = CameraMotionBlurRuntime;
using Mirror = CockpitMirrorSettings;
using Reflections = CarRealtimeReflectionSettings;
using Track = TrackReflectionDriver;

namespace {

// --- What takes more than one line ---

void SetSmaa(int quality) {
    static constexpr EdgeSmoothing kTraced[] = {EdgeSmoothing::TracedLow, EdgeSmoothing::TracedMedium, EdgeSmoothing::TracedHigh};
    if (const Ref<Camera> camera = Camera::Main()) camera->smoothEdges = quality > 2 ? EdgeSmoothing::Blur : kTraced[quality];
}

void SetShippedFps() {
    const QualitySettings tier = GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->qualitySettings;
    Time::SetTargetFrameRate(AutoGraphicSettingsManager::DeviceFirstLaunchFps(static_cast<int>(tier)));
    BenchLog("FPSSHIP tier={0} panelHz={1} currentHz={2:0.##} fps={3}", Bench::TierName(static_cast<int>(tier)),
             AutoGraphicSettingsManager::PanelMaxRefreshHz(), Device::Get().ScreenRate(), Time::TargetFrameRate());
}

void SwitchTraffic(bool on) {
    if (LowKnobs::TrafficSetter) LowKnobs::TrafficSetter(on);
    const int layer = LayerNamed("Traffic");
    BenchLog("TRAFFIC knob={0} setter={1} activeTrafficRenderers={2}", on ? 1 : 0, LowKnobs::TrafficSetter ? 1 : 0,
             std::ranges::count_if(Renderer::All(), [&](const Renderer* renderer) { return renderer->object->layer == layer; }));
}

// Below 0: as the tier says.
struct TrackReflectionSetKnob {
    static void Set(int level) { Track::DebugSetLevel = Clamp(level, -1, 1); }
};

void SetPost(int PostKnobs::*field, int value) {
    PostKnobs::Now.*field = value;
    PostKnobs::Now.Apply();
}

// --- The knobs ---

struct Knob {
    std::string_view name;
    void (*turn)(float value, int whole);
};
const Knob kKnobs[] = {
    // Models and textures
    {"mip", [](float, int whole) { TextureDetail::SetMipLimit(whole); }},
    {"skin", [](float, int whole) { RememberedKnobs::Now.skin = whole; }},
    {"maxLOD", [](float, int whole) { Quality::Current().maximumLod = whole; }},
    {"modelQ", [](float, int whole) { ModelQualityCap::Apply(whole, LowKnobs::IsCarLod); }},
    {"lodBias", [](float value, int) { Quality::Current().lodBias = value; }},
    {"aniso", [](float, int whole) { TextureAnisoTierCap::ApplyLevelFromSceneRenderers(whole); }},
    {"tsb",
     [](float value, int) {
         TextureStreaming::SetActive(value > 0);
         if (value > 0) TextureStreaming::BudgetMB = value;
     }},
    {"tsr", [](float, int whole) { RememberedKnobs::Now.tsRed = Clamp(whole, 0, 7); }},
    {"msf",
     [](float value, int) {
         MipStreamingBudget::Configure(value > 0, value > 0 ? value / 10 : MipStreamingBudget::K, MipStreamingBudget::MipBias,
                                       "bench");
     }},
    {"msb", [](float value,
               int) { MipStreamingBudget::Configure(MipStreamingBudget::Enabled, MipStreamingBudget::K, -value, "bench"); }},
    {"msp", [](float value, int) { MipStreamingBudget::SetPin(value > 0, "bench"); }},
    {"coat", [](float value, int) { CarPaintPresets::SetDebugCoatF0Extra(value / 100); }},
    {"prb", [](float, int whole) { ProbeTextureKnob::Set(whole); }},

    // Shadows
    {"shRes", [](float, int whole) { Quality::Current().shadowSize = whole; }},
    {"shDist", [](float value, int) { Quality::Current().shadowDistance = value; }},
    {"shCasc", [](float, int whole) { Quality::Current().shadowCascades = Clamp(whole, 1, 4); }},
    {"shSoft",
     [](float value, int) {
         if (Light* sun = Light::Sun()) sun->shadows = value > 0 ? LightShadows::Soft : LightShadows::Hard;
     }},

    // Pixels and pictures
    {"rs",
     [](float value, int) {
         ThermalAutoScaler::RestoreScale();
         Quality::Current().renderScale = value;
         ThermalAutoScaler::ApplyScale();
     }},
    {"up", [](float, int whole) { Quality::Current().sharpUpscaling = whole == 3; }},
    {"fsr",
     [](float value, int) {
         Quality::Current().sharpUpscaling = value > 0;
         SetPost(&PostKnobs::fsrOverride, value > 0);
     }},
    {"msaa", [](float, int whole) { Quality::Current().samples = whole; }},
    {"smaa", [](float, int whole) { SetSmaa(whole); }},
    {"fpsShip", [](float, int) { SetShippedFps(); }},
    {"fps", [](float, int whole) { Time::SetTargetFrameRate(whole); }},
    {"mdtHz",
     [](float value, int) {
         if (value >= 1) Time::SetLongestDelta(1 / value);
     }},

    // How far one sees
    {"far", [](float value, int) { SetFar(value); }},
    {"near", [](float value, int) { SetNear(value); }},
    {"vista", [](float value, int) { VistaKnobs::Now.vistaOverride = value > 0; }},
    {"dd", [](float value, int) { VistaKnobs::Now.ddOverride = value; }},
    {"vfar", [](float value, int) { VistaKnobs::Now.vfarOverride = value; }},
    {"fogd", [](float value, int) { VistaKnobs::Now.fogdOverride = value * 0.0001f; }},

    // Effects
    {"post", [](float value, int) { SetPost(&PostKnobs::postOverride, value > 0); }},
    {"flare", [](float value, int) { SetPost(&PostKnobs::flareOverride, value > 0); }},
    {"cv", [](float, int whole) { SetPost(&PostKnobs::cvOverride, std::min(whole, 3)); }},
    {"bri", [](float, int whole) { SetPost(&PostKnobs::briOverride, std::min(whole, 2)); }},
    {"mb", [](float value, int) { Blur::Enabled = value > 0; }},
    {"mbS", [](float, int whole) { Blur::SamplesOverride = whole; }},
    {"mbDS", [](float, int whole) { Blur::BlurDownsampleOverride = whole; }},
    {"ifx", [](float value, int) { ImpactFxSystem::SetBenchDisabled(value == 0); }},

    // What the player's car mirrors
    {"refl", [](float, int whole) { Reflections::DebugLevelOverride = std::min(whole, 5); }},
    {"rfpf", [](float, int whole) { Reflections::DebugFacesPerFrame = whole; }},
    {"rEvery", [](float, int whole) { Reflections::DebugFramesPerFace = whole; }},
    {"rres", [](float, int whole) { Reflections::DebugResolution = whole; }},
    {"rfar", [](float value, int) { Reflections::DebugFarClip = value; }},
    {"rskip", [](float, int whole) { Reflections::DebugSkipFaces = whole; }},
    {"rbon", [](float value, int) { Reflections::DebugBonnetOff = value < 0.5f; }},
    {"rsky", [](float value, int) { Reflections::DebugBonnetSky = value; }},
    {"rveh", [](float value, int) { Reflections::DebugVehiclesOverride = value > 0.5f; }},
    {"rshare", [](float value, int) { Reflections::DebugShareRadius = value; }},
    {"mirInt", [](float, int whole) { Mirror::DebugFrameInterval = whole; }},
    {"mirScale", [](float value, int) { Mirror::DebugResolutionScale = value; }},

    // What the road's reflection probe shows
    {"trs", [](float, int whole) { TrackReflectionSetKnob::Set(whole); }},
    {"trk", [](float value, int) { Track::DebugMode = value >= 1.5f ? -1 : value >= 0.5f; }},
    {"trkz", [](float value, int) { Track::DebugRate = value; }},
    {"trkw", [](float value, int) { Track::DebugWindow = value; }},
    {"trkr", [](float, int whole) { Track::DebugResolution = whole; }},
    {"trka", [](float value, int) { Track::DebugResidentAll = value >= 0.5f; }},
    {"trkl",
     [](float value, int) {
         Track::DebugLogInterval = value;
         Track::DebugLogEvents = value > 0;
     }},

    // The rest of the load
    {"sbag", [](float, int whole) { LowKnobs::SetSandbags(whole, false); }},
    {"trf", [](float value, int) { SwitchTraffic(value > 0.5f); }},
    {"lst", [](float, int whole) { RememberedKnobs::Now.lst = std::min(whole, 2); }},
};
constexpr float kMostWhole = 1e9f;

const Knob* FindKnob(std::string_view name) {
    const auto* found = std::ranges::find(kKnobs, name, &Knob::name);
    return found == std::end(kKnobs) ? nullptr : found;
}

// --- As it was before the first of them ---

[[clang::no_destroy]] std::optional<LowKnobs::Snapshot> quitSnapshot;

void RestoreOnQuit() {
    if (!quitSnapshot) return;
    std::exchange(quitSnapshot, std::nullopt)->Restore();
    ModelQualityCap::Restore();
}
void ArmQuitRestore() {
    if (quitSnapshot) return;
    quitSnapshot = LowKnobs::Snapshot::Capture();
    [[maybe_unused]] static const bool listens = (Loop::OnQuit += RestoreOnQuit, true);
}

}  // namespace

std::string LowKnobs::Apply(const std::string& spec) {
    ArmQuitRestore();
    const auto knobs = TryParse(spec);
    if (!knobs) return Readback();
    std::optional<std::string> carPaint;
    SplitCarPaint(spec, carPaint);
    if (carPaint) CarPaintKnob::Apply(*carPaint);

    for (const auto& [name, value] : *knobs) FindKnob(name)->turn(value, static_cast<int>(std::min(value, kMostWhole)));
    const auto given = [&](std::initializer_list<std::string_view> names) {
        return std::ranges::any_of(*knobs, [&](const auto& knob) { return std::ranges::find(names, knob.first) != names.end(); });
    };
    if (given({"vista", "dd", "vfar", "fogd"})) VistaKnobs::Now.Apply();
    return Readback() + (given({"modelQ"}) ? " modelQ:" + ModelQualityCap::LastText : "");
}

std::string LowKnobs::SplitCarPaint(const std::string& spec, std::optional<std::string>& carPaint) {
    static constexpr std::string_view kKey = "carPaint=", kTwoWords = "new+features";
    carPaint.reset();
    const size_t at = spec.starts_with(kKey) ? 0 : spec.find("+" + std::string(kKey));
    if (at == std::string::npos) return spec;
    const size_t arm = spec.find('=', at) + 1;
    const bool twoWords = spec.compare(arm, kTwoWords.size(), kTwoWords) == 0;
    const size_t end = twoWords ? arm + kTwoWords.size() : std::min(spec.find('+', arm), spec.size());
    carPaint = spec.substr(arm, end - arm);

    const auto withoutPlus = [](std::string_view text) {
        while (text.starts_with('+')) text.remove_prefix(1);
        while (text.ends_with('+')) text.remove_suffix(1);
        return std::string(text);
    };
    const std::string before = withoutPlus(spec.substr(0, at)), after = withoutPlus(spec.substr(end));
    return before + (before.empty() || after.empty() ? "" : "+") + after;
}

std::optional<List<std::pair<std::string, float>>> LowKnobs::TryParse(std::string_view spec) {
    List<std::pair<std::string, float>> knobs;
    std::optional<std::string> carPaint;
    const std::string rest = SplitCarPaint(std::string(spec), carPaint);
    if (carPaint && !CarPaintKnob::IsValidArm(*carPaint)) return {};
    if (rest.empty() || rest == "base") return knobs;
    for (const std::string& piece : Split(rest, "+")) {
        const std::string_view item = Trim(piece);
        const size_t digits = std::min(item.find_first_of("0123456789."), item.size());
        const std::string_view name = item.substr(0, digits), value = item.substr(digits);
        if (!FindKnob(name) || value.find_first_not_of("0123456789.") != std::string_view::npos) return {};
        const auto number = Bench::TryFloat(value);
        if (!number || (name == "sbag" && *number != 0 && *number != 1 && *number != 2)) return {};
        knobs.push_back({std::string(name), *number});
    }
    return knobs;
}

bool LowKnobs::IsCarLod(const LodGroup& group) {
    return group.GetInParents<Torvex_CarController>(true) || group.GetInParents<TrafficCar>(true);
}
