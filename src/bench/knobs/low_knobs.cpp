#include "bench/knobs/low_knobs.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/detail/overrides.h"
#include "bench/knobs/detail/remembered.h"
#include "bench/knobs/detail/ways_back.h"
#include "bench/knobs/model_quality_cap.h"
#include "bench/knobs/pipeline.h"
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
#include "graphics/road_reflections/track_reflection_driver.h"
#include "graphics/scenery/texture_aniso_tier_cap.h"
#include "presentation/impacts/impact_fx_system.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "presentation/player_reflections/cockpit_mirror_settings.h"
#include "traffic/car/traffic_car.h"
#include "vehicle/core/car_controller.h"

using Bench = CameraMotionBlurBench;
using Blur = CameraMotionBlurRuntime;
using Budget = MipStreamingBudget;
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
    BenchLog(Culture::Device(), "FPSSHIP tier={0} panelHz={1} currentHz={2:0.##} fps={3}",
             Bench::TierName(static_cast<int>(tier)), AutoGraphicSettingsManager::PanelMaxRefreshHz(), Device::Get().ScreenRate(),
             Time::TargetFrameRate());
}

void SetStreaming(float megabytes) {
    TextureStreaming::SetActive(megabytes > 0);
    if (megabytes > 0) TextureStreaming::BudgetMB = megabytes;
}

void SetSoftShadows(float soft) {
    if (Light* sun = Light::Sun()) sun->shadows = soft > 0 ? LightShadows::Soft : LightShadows::Hard;
}

void SetRenderScale(float scale) {
    ThermalAutoScaler::RestoreScale();
    Quality::Current().renderScale = scale;
    ThermalAutoScaler::ApplyScale();
}

void SetLongestFrame(float perSecond) {
    if (perSecond >= 1) Time::SetLongestDelta(1 / perSecond);
}

void SwitchTraffic(bool on) {
    if (LowKnobs::TrafficSetter) LowKnobs::TrafficSetter(on);
    const auto isTraffic = [layer = LayerNamed("Traffic")](const auto& mesh) { return mesh->object->layer == layer; };
    BenchLog("TRAFFIC knob={0} setter={1} activeTrafficRenderers={2}", on ? 1 : 0, LowKnobs::TrafficSetter ? 1 : 0,
             std::ranges::count_if(Scenes::FindAll<MeshRenderer>(), isTraffic));
}

// --- What a knob does with its number, and how it is turned back ---

using Turn = std::function<void(float)>;
struct Knob {
    Turn turn;
    std::function<WayBack()> remember;
};
constexpr float kMostWhole = 1e9f;

template <class T>
T As(float value) {
    if constexpr (std::is_same_v<T, bool>) return value > 0;
    else if constexpr (std::is_integral_v<T>) return static_cast<T>(std::min(value, kMostWhole));
    else return value;
}
template <class T>
Turn Sets(T& place) {
    return [&place](float value) { place = As<T>(value); };
}
template <class T>
Turn Sets(T QualityLevel::*field) {
    return [field](float value) { Quality::Current().*field = As<T>(value); };
}
template <class T, class Result>
Turn Calls(Result (*function)(T)) {
    return [function](float value) { function(As<T>(value)); };
}
template <class T>
Turn Overrides(int PostKnobs::*field, float most = INFINITY) {
    return [field, most](float value) {
        PostKnobs::Now.*field = As<T>(std::min(value, most));
        PostKnobs::Now.Apply();
    };
}

// A place of its own, which comes back by itself.
template <class T>
Knob Writes(T& place, float most = INFINITY) {
    return {[&place, most](float value) { place = As<T>(std::min(value, most)); }, [&place] { return Back(place); }};
}
template <class T>
Knob Writes(WatchedSetting<T>& place, float most = INFINITY) {
    return {[&place, most](float value) { place = As<T>(std::min(value, most)); }, [&place] { return Back(place); }};
}

const std::map<std::string_view, Knob>& Knobs() {
    static const std::map<std::string_view, Knob> knobs = {
        // Models and textures
        {"maxLOD", {Sets(&QualityLevel::maximumLod), PictureBack}},
        {"lodBias", {Sets(&QualityLevel::lodBias), PictureBack}},
        {"modelQ", {[](float value) { ModelQualityCap::Apply(As<int>(value), LowKnobs::IsCarLod); }, LoadBack}},
        {"skin", Writes(RememberedKnobs::Now.skin)},
        {"mip", {Calls(TextureDetail::SetMipLimit), TexturesBack}},
        {"aniso", {Calls(TextureAnisoTierCap::ApplyLevelFromSceneRenderers), TexturesBack}},
        {"tsb", {SetStreaming, TexturesBack}},
        {"tsr", Writes(RememberedKnobs::Now.tsRed, 7)},
        {"msf",
         {[](float value) { Budget::Configure(value > 0, value > 0 ? value / 10 : Budget::K, Budget::MipBias, "bench"); },
          TexturesBack}},
        {"msb", {[](float value) { Budget::Configure(Budget::Enabled, Budget::K, -value, "bench"); }, TexturesBack}},
        {"msp", {[](float value) { Budget::SetPin(value > 0, "bench"); }, TexturesBack}},
        {"coat", {[](float value) { CarPaintPresets::SetDebugCoatF0Extra(value / 100); }, PaintBack}},
        {"prb", Writes(ProbeTextureKnob::Mode)},

        // Shadows
        {"shRes", {Sets(&QualityLevel::shadowSize), PictureBack}},
        {"shDist", {Sets(&QualityLevel::shadowDistance), PictureBack}},
        {"shCasc", {[](float value) { Quality::Current().shadowCascades = Clamp(As<int>(value), 1, 4); }, PictureBack}},
        {"shSoft", {SetSoftShadows, PictureBack}},

        // Pixels and pictures
        {"rs", {SetRenderScale, PictureBack}},
        {"up",
         {[](float value) { Quality::Current().sharpUpscaling = BenchPipeline::IsSharpFilter(As<int>(value)); }, PictureBack}},
        {"fsr",
         {[](float value) {
              Quality::Current().sharpUpscaling = value > 0;
              Overrides<bool> (&PostKnobs::fsrOverride)(value);
          },
          PictureBack}},
        {"msaa", {Sets(&QualityLevel::samples), PictureBack}},
        {"smaa", {Calls(SetSmaa), PictureBack}},
        {"fpsShip", {[](float) { SetShippedFps(); }, ClocksBack}},
        {"fps", {Calls(Time::SetTargetFrameRate), ClocksBack}},
        {"mdtHz", {SetLongestFrame, ClocksBack}},

        // How far one sees
        {"far", {SetFar, PictureBack}},
        {"near", {SetNear, PictureBack}},
        {"vista", {[](float value) { VistaKnobs::Now.vistaOverride = value > 0; }, PictureBack}},
        {"dd", {Sets(VistaKnobs::Now.ddOverride), PictureBack}},
        {"vfar", {Sets(VistaKnobs::Now.vfarOverride), PictureBack}},
        {"fogd", {[](float value) { VistaKnobs::Now.fogdOverride = value * 0.0001f; }, PictureBack}},

        // Effects
        {"post", {Overrides<bool>(&PostKnobs::postOverride), PictureBack}},
        {"flare", {Overrides<bool>(&PostKnobs::flareOverride), PictureBack}},
        {"cv", {Overrides<int>(&PostKnobs::cvOverride, 3), PictureBack}},
        {"bri", {Overrides<int>(&PostKnobs::briOverride, 2), PictureBack}},
        {"mb", Writes(Blur::Enabled)},
        {"mbS", Writes(Blur::SamplesOverride)},
        {"mbDS", Writes(Blur::BlurDownsampleOverride)},
        {"ifx", {[](float value) { ImpactFxSystem::SetBenchDisabled(value == 0); }, LoadBack}},

        // What the player's car mirrors
        {"refl", Writes(Reflections::DebugLevelOverride, 5)},
        {"rfpf", Writes(Reflections::DebugFacesPerFrame)},
        {"rEvery", Writes(Reflections::DebugFramesPerFace)},
        {"rres", Writes(Reflections::DebugResolution)},
        {"rfar", Writes(Reflections::DebugFarClip)},
        {"rskip", Writes(Reflections::DebugSkipFaces)},
        {"rbon",
         {[](float value) { Reflections::DebugBonnetOff = value < 0.5f; }, [] { return Back(Reflections::DebugBonnetOff); }}},
        {"rsky", Writes(Reflections::DebugBonnetSky)},
        {"rveh",
         {[](float value) { Reflections::DebugVehiclesOverride = value > 0.5f; },
          [] { return Back(Reflections::DebugVehiclesOverride); }}},
        {"rshare", Writes(Reflections::DebugShareRadius)},
        {"mirInt", Writes(Mirror::DebugFrameInterval)},
        {"mirScale", Writes(Mirror::DebugResolutionScale)},

        // What the road's reflection probe shows
        {"trs", Writes(Track::DebugSetLevel, 1)},
        {"trk",
         {[](float value) { Track::DebugMode = value >= 1.5f ? -1 : value >= 0.5f; }, [] { return Back(Track::DebugMode); }}},
        {"trkz", Writes(Track::DebugRate)},
        {"trkw", Writes(Track::DebugWindow)},
        {"trkr", Writes(Track::DebugResolution)},
        {"trka", {[](float value) { Track::DebugResidentAll = value >= 0.5f; }, [] { return Back(Track::DebugResidentAll); }}},
        {"trkl",
         {[](float value) {
              Track::DebugLogInterval = value;
              Track::DebugLogEvents = value > 0;
          },
          [] {
              return [interval = Back(Track::DebugLogInterval), events = Back(Track::DebugLogEvents)] { interval(), events(); };
          }}},

        // The rest of the load
        {"sbag", {[](float value) { LowKnobs::SetSandbags(As<int>(value), false); }, LoadBack}},
        {"trf", {[](float value) { SwitchTraffic(value > 0.5f); }, LoadBack}},
        {"lst", Writes(RememberedKnobs::Now.lst, 2)},
    };
    return knobs;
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

LowKnobs::Snapshot LowKnobs::Snapshot::Capture() {
    Snapshot all;
    std::set<WayBack (*)()> known;  // several knobs have the same
    for (const auto& [name, knob] : Knobs()) {
        const auto* shared = knob.remember.target<WayBack (*)()>();
        if (!shared || known.insert(*shared).second) all.steps.push_back(knob.remember());
    }
    return all;
}

void LowKnobs::Snapshot::Restore() const {
    for (const auto& step : steps) step();
}

std::string LowKnobs::Apply(const std::string& spec) {
    ArmQuitRestore();
    const auto knobs = TryParse(spec);
    if (!knobs) return Readback();
    std::optional<std::string> carPaint;
    SplitCarPaint(spec, carPaint);
    if (carPaint) CarPaintKnob::Apply(*carPaint);

    for (const auto& [name, value] : *knobs) Knobs().at(name).turn(value);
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
        if (!Knobs().contains(name) || value.find_first_not_of("0123456789.") != std::string_view::npos) return {};
        const auto number = Bench::TryFloat(value);
        if (!number || (name == "sbag" && *number != 0 && *number != 1 && *number != 2)) return {};
        knobs.push_back({std::string(name), *number});
    }
    return knobs;
}

bool LowKnobs::IsCarLod(const LodGroup& group) {
    return group.GetInParents<Torvex_CarController>(true) || group.GetInParents<TrafficCar>(true);
}
