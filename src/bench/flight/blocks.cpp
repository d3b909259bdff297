// Arms against each other while the camera flies, with and without traffic, and whether a custom selection arrives.
#include "bench/flight/bench_flight.h"
#include "bench/flight/shots.h"
#include "bench/knobs/pipeline.h"
#include "bench/tiers/settings_snapshot.h"
#include "bench/undo.h"
#include "engine/assets/content.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "engine/render/quality.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/quality/graphics_settings_resolver.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"

namespace {

// A bad text throws. RunBlocks parses all its arms before BeginArms, so there it throws before any
// arm has been applied.
BenchArmSpec Parsed(const std::string& text) {
    BenchArmSpec spec;
    if (!BenchArmSpec::TryParse(text, spec)) throw std::invalid_argument("bad arm " + text);
    return spec;
}

struct TrafficCount {
    // -1 means not counted, as opposed to 0 for an empty road.
    int active = -1, inView = -1;
};
TrafficCount CountTraffic(const Camera& camera) {
    const int layer = LayerNamed("Traffic");
    // 0 is taken for a missing layer; going on with it would count every body on layer 0.
    if (layer == 0) return {};
    TrafficCount count{0, 0};
    for (const Ref<RigidBody>& body : Scenes::FindAll<RigidBody>()) {
        if (body->object->layer != layer) continue;
        ++count.active;
        const Vector3 at = camera.ToScreen(body->transform->Position());
        const Vector2 size = camera.TargetSize();
        // A body behind the camera can project to a point within the screen, hence the test of z.
        // Only its position is tested: a car that is half in the picture with its position outside
        // does not count, and one hidden behind a wall does.
        count.inView += at.z > 0 && at.z < camera.far && at.x > 0 && at.x < size.x && at.y > 0 && at.y < size.y;
    }
    return count;
}

}  // namespace

Routine BenchFlight::RunBlocks(int s, const Segment& segment, SegmentTexts texts) {
    constexpr double kSettleSeconds = 3.3;
    List<BenchArmSpec> specs;
    for (const std::string& block : segment.Blocks) specs.push_back(Parsed(block));
    arms.BeginArms();
    GoToStart(segment);
    // A rehearsal: each arm is applied once for three frames and its check logged, so its first
    // use falls outside the measurement. The last arm stays on until MeasureBlocks switches to arm
    // 0.
    for (int i = 0; i < specs.Count(); ++i) {
        arms.ApplyArmSpec(specs[i]);
        for (int frame = 0; frame < 3; ++frame) co_await NextFrame();
        Bench::Log(arms.ArmCheck(s, i, specs[i], states.activeState));
    }
    co_await RealSeconds(kSettleSeconds);
    const double seconds = DurationOf(segment);
    const std::string state = OrDash(segment.State);
    Bench::LastStatus = Progress(s) + Format(" {0} blocks={1}", segment.State, specs.size());
    // Taken after the rehearsal and the wait, so the comparison in EndText covers the measured
    // time alone.
    const Before before;
    LogBlocksProof(s, segment, texts, before, seconds);

    // The place in the list is the number of the arm, in specs, total and window alike.
    List<ArmAcc> total(specs.size());
    // Captures by reference hold because this routine waits here until the measurement is over. An
    // arm reads name:ms:frames:gpu:share on time, such as a0=base:16.700:540:nan:0.998, with nan
    // where no card time came in during the window.
    co_await MeasureArms(seconds, specs, total, [&](const List<ArmAcc>& window, float middle) {
        std::string text = Format("WA seg={0} role={1} round={2} tier={3} state={4} d={5:0}", s + 1, segment.Role, segment.Round,
                                  segment.Tier, state, middle);
        for (int i = 0; i < specs.Count(); ++i) text += Format(" a{0}={1}", i, window[i].Short(specs[i].Name));
        Bench::Log(text + Format(" temp={0:0.0} freq={1} thermal={2}", Readings::ReadBatteryTemperatureCached(),
                                 Readings::ReadBigCoreFreq(), Bench::ThermalState()));
    });
    // Sums over the whole time, not means of the windows. Frames after the last full window are in
    // here, though no WA line has them.
    for (int i = 0; i < specs.Count(); ++i)
        BenchLog("ARMSTAT seg={0} tier={1} state={2} round={3} i={4} arm={5} {6}", s + 1, segment.Tier, state, segment.Round, i,
                 specs[i].Name, total[i].Stats());
    Bench::Log(
        Format("SEGEND seg={0} tier={1} state={2} role={3} round={4} ", s + 1, segment.Tier, state, segment.Role, segment.Round) +
        EndText(before));
    // Reached only when the measurement runs to its end; after a stop or an exception the flight's
    // Restore does this.
    arms.RestoreArms();
}

void BenchFlight::LogBlocksProof(int s, const Segment& segment, const SegmentTexts& texts, const Before& before,
                                 double seconds) const {
    std::string blocks;
    for (const std::string& block : segment.Blocks) blocks += (blocks.empty() ? "" : ",") + block;
    const auto [width, height] = BenchPipeline::ScreenSize();
    // Written with the last arm of the rehearsal still applied, so the values read here are those
    // under that arm. The blur level comes from the arms' base instead.
    Bench::Log(Format("PROOF seg={0} n={1} role={2} round={3} tier={4} ", s + 1, config.Segments.size(), segment.Role,
                      segment.Round, segment.Tier) +
               Format("state={0} blocks={1} {2} ", OrDash(segment.State), blocks, texts.state) +
               Format("mode={0} preset={1} {2} screen={3}x{4} ", segment.Mode, segment.Preset, texts.resolution, width, height) +
               Format("{0} cam={1}x{2} px3d={3} ", MemoryText(), width, height, BenchPipeline::Px3D()) +
               Format("rs={0:0.000} {1} mbLevel={2} ", Quality::Current().renderScale, BenchPipeline::AssetText(),
                      arms.BaseBlurLevel()) +
               Format("mbEnabled={0} refl={1} ", CameraMotionBlurRuntime::Enabled ? 1 : 0, CarRealtimeReflectionSettings::Level) +
               Format("shadows={0} targetFps={1} {2}", arms.SunShadows(), Time::TargetFrameRate(),
                      ConditionsText(before, segment, seconds, false)));
}

// Traffic keeps to the flying camera as it otherwise does to the player's car.
Routine BenchFlight::RunTraffic(int s, const Segment& segment, SegmentTexts texts) {
    // Needs at least one block; further ones are not looked at.
    const BenchArmSpec spec = Parsed(segment.Blocks[0]);
    arms.BeginArms();
    arms.ApplyArmSpec(spec);
    // The capture sets the traffic speed and keeps the old one in a single step. As an Undo it
    // also works when the routine is stopped halfway. Traffic goes off before its anchor is taken
    // away.
    const Undo after([this, speed = std::exchange(Bench::Speed, config.TrafficSpeed)] {
        SetTraffic(false);
        if (callbacks.setTrafficAnchor) callbacks.setTrafficAnchor(nullptr);
        Bench::Speed = speed;
        arms.RestoreArms();
    });
    // Made once and kept for later traffic segments; DropTrafficAnchor destroys it at the end of
    // the flight.
    if (!trafficAnchor) trafficAnchor = SceneObject::Make("DEveduTrafficAnchor", transform)->transform;
    // The order matters: the anchor is put on the path before traffic learns of it, and traffic
    // starts only when it has the anchor. Otherwise the first cars could gather around the wrong
    // place.
    UpdateTrafficAnchor();
    if (callbacks.setTrafficAnchor) callbacks.setTrafficAnchor(trafficAnchor.Get());
    SetTraffic(true);
    co_await RealSeconds(3);

    Bench::Log(arms.ArmCheck(s, 0, spec, states.activeState));
    const std::string state = OrDash(segment.State);
    const auto [width, height] = BenchPipeline::ScreenSize();
    Bench::Log(
        Format("PROOF seg={0} n={1} role=traffic tier={2} state={3} ", s + 1, config.Segments.size(), segment.Tier, state) +
        Format("blocks={0} {1} screen={2}x{3} px3d={4} ", spec.Name, texts.state, width, height, BenchPipeline::Px3D()) +
        Format("rs={0:0.000} {1} speed={2:0.0} q={3} ", Quality::Current().renderScale, BenchPipeline::AssetText(), Bench::Speed,
               BenchPipeline::Name()) +
        Format("temp={0:0.0} freq={1}", Readings::ReadBatteryTemperature(), Readings::ReadBigCoreFreq()));
    // No card times are added to this one, so its Stats say gpu=nan. With a single arm there are
    // no switches, and therefore no frames to leave out for settling.
    ArmAcc total;
    const double begin = Time::UnscaledNow(), capMs = FrameBudget(Bench::TargetFrameRate);
    std::string arm = spec.Name;
    // For the file name only; the log keeps the name with its plus signs.
    std::ranges::replace(arm, '+', '-');
    // The first picture is due after one second. Later ones are counted from the planned time, not
    // the actual one, so delays do not add up: with ShotEvery at 5 they are due at 1, 6 and 11 s
    // even if the first came at 1.02.
    double nextShot = begin + 1;
    for (int shot = 0; Time::UnscaledNow() < begin + segment.Seconds;) {
        co_await NextFrame();
        // Comes before the continue, so frames with and without a picture count alike.
        total.AddFrame(Time::UnscaledDelta(), capMs);
        if (Time::UnscaledNow() < nextShot) continue;
        nextShot += config.ShotEvery;
        // Counted in the same frame that is captured below, once it has been drawn.
        const TrafficCount count = CountTraffic(*camera);
        co_await EndOfFrame();
        const std::string file = Format("{0}_{1}_{2}_{3}_{4}.png", Bench::SafeName(config.Tag), segment.Tier,
                                        segment.State.empty() ? "x" : segment.State, arm, shot);
        Shots::Capture(file);
        BenchLog("TRAFFIC seg={0} arm={1} state={2} shot={3} active={4} inView={5} d={6:0} file={7}", s + 1, spec.Name, state,
                 shot, count.active, count.inView, travelled, file);
        ++shot;
    }
    BenchLog("ARMSTAT seg={0} tier={1} state={2} round=1 i=0 arm={3} role=traffic {4}", s + 1, segment.Tier, state, spec.Name,
             total.Stats());
}

void BenchFlight::UpdateTrafficAnchor() {
    // LateUpdate calls this for every frame in which the camera flies; without traffic there is no
    // anchor to move.
    if (!trafficAnchor) return;
    const Vector3 ahead = Ahead();
    trafficAnchor->SetPosition(path.SamplePath(travelled));
    // Where the way ahead is too short to give a direction, the anchor keeps its last rotation.
    if (ahead.LengthSquared() > kLeastAhead) trafficAnchor->SetRotation(Quaternion::LookRotation(ahead.Normalized()));
}

void BenchFlight::DropTrafficAnchor() {
    if (!trafficAnchor) return;
    // Traffic lets go of the anchor before it is destroyed. The exchange below empties the member,
    // so a second call and UpdateTrafficAnchor both do nothing.
    if (callbacks.setTrafficAnchor) callbacks.setTrafficAnchor(nullptr);
    Destroy(std::exchange(trafficAnchor, nullptr)->object);
}

// Whether a custom selection of the middle tier reaches the camera and the quality level.
Routine BenchFlight::RunCustomProof() {
    constexpr int kMedium = 2;
    constexpr double kSettleSeconds = 2;
    using Quenbrel::Common::EventManager::GraphicsSettingChanged, Quenbrel::Common::EventManager::SettingsChanged;
    // Taken before the first change, because the lines below write into the settings that the game
    // itself uses.
    const BenchSettingsSnapshot before = BenchSettingsSnapshot::Capture();
    const auto row = GraphicsSettingsResolver::Row(GraphicsTierMatrix_SO::Load(), kMedium);
    SettingsVariablesHolder_SO& chosen = *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO;
    chosen.isGraphicsCustom = true;
    for (const Ref<IntVariable>& step :
         {chosen.graphicsResolution, chosen.graphicsTextureQuality, chosen.graphicsRenderDistance, chosen.graphicsShadows})
        step->Value = kMedium;
    // These three follow the tier's own row, so the custom selection asks for what the tier would
    // give; the switches below are simply on.
    chosen.graphicsUpscaler = row.fsrUpscaler;
    chosen.graphicsBloom = row.bloomEnabled;
    chosen.graphicsLensFlare = row.lensFlare;
    chosen.graphicsShadowsOn = chosen.graphicsPostMaster = chosen.graphicsAntiAliasing = true;
    const int base = GraphicsSettingsResolver::CustomBaseLevel(kMedium, kMedium, kMedium, kMedium);
    // Both events come after the last write, so listeners see the whole selection and never half
    // of it.
    SettingsChanged(base);
    GraphicsSettingChanged();
    co_await RealSeconds(kSettleSeconds);

    const ResolvedGraphicsSettings& applied = GraphicsSettingsState::Current();
    const std::string level = Quality::Current().name, smoothing = BenchPipeline::AntiAliasing(*camera);
    // Looks at three places: the quality level by tier and name, the camera by its effects and
    // smoothing, and the resolved settings. Bloom, flare, HDR and render scale are logged but do
    // not decide the result.
    const bool passes = GraphicsQualityLevels::CurrentTier() == kMedium && level.find("Medium") != level.npos &&
                        camera->postEffects && smoothing == "FXAA" && applied.isCustom && applied.qualityLevel == kMedium &&
                        applied.postMaster;
    Bench::Log(Format("CUSTOMPROOF level={0} lvl={1}:'{2}' {3} rs={4:0.000} ", base, Quality::Level(), level,
                      BenchPipeline::AssetText(), Quality::Current().renderScale) +
               Format("post={0} aa={1} allowHDR={2} ", camera->postEffects ? 1 : 0, smoothing, camera->hdr ? 1 : 0) +
               Format("custom={0} q={1} postMaster={2} bloom={3} flare={4} ", applied.isCustom, applied.qualityLevel,
                      applied.postMaster, applied.bloom, applied.lensFlare) +
               "result=" + (passes ? "PASS" : "FAIL"));
    before.Apply();
    // Waits again, so that the line below tells what is in force after the return and not what was
    // asked for.
    co_await RealSeconds(kSettleSeconds);
    BenchLog("CUSTOMPROOF restored settings={0} lvl='{1}'", BenchSettingsSnapshot::Capture().ToText(), Quality::Current().name);
}
