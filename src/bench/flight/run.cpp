#include "bench/flight/bench_flight.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/pipeline.h"
#include "bench/knobs/vista_proof.h"
#include "engine/platform/counter.h"
#include "engine/render/camera.h"
#include "engine/render/quality.h"
#include "graphics/quality/camera_motion_blur_runtime.h"

using Blur = CameraMotionBlurRuntime;

constexpr double kModeSettleSeconds = 2, kPrerollSeconds = 1.5;

Routine BenchFlight::FlySegments() {
    if (config.CustomProof) co_await RunCustomProof();
    std::optional<std::string> tier;
    for (int s = 0; s < config.Segments.Count(); ++s) {
        const Segment& segment = config.Segments[s];
        states.RestoreState();
        Bench::CurrentSegment = s + 1, Bench::CurrentRound = segment.Round, Bench::CurrentRole = segment.Role;
        if (tier != segment.Tier) {
            states.RestoreRenderScales();
            callbacks.setTier(segment.Tier);
            tier = segment.Tier;
            if (Bench::TierSettleSeconds > 0) co_await RealSeconds(Bench::TierSettleSeconds);
        }
        co_await Cooldown();
        if (segment.Role == "pose") {
            Bench::LastStatus = Progress(s) + " pose " + segment.Pose;
            co_await RunPose(s, segment);
            continue;
        }
        Blur::Enabled = config.MotionBlur;
        SegmentStates::ApplySegmentPreset(segment.Preset);
        SegmentTexts texts;
        texts.resolution = states.ApplyResMode(segment.Mode);
        texts.arm = SegmentStates::ApplyArm(segment.Arm);
        texts.state = states.ApplyState(segment.State);
        if (!texts.arm.empty() || !texts.state.empty()) co_await RealSeconds(kModeSettleSeconds);
        if (segment.Role == "traffic") {
            Bench::LastStatus = Progress(s) + Format(" traffic {0} {1}", segment.State, segment.Blocks[0]);
            co_await RunTraffic(s, segment, texts);
        } else if (!segment.Blocks.empty()) {
            co_await RunBlocks(s, segment, texts);
        } else {
            co_await MeasureSegment(s, segment, texts);
        }
    }
}

void BenchFlight::GoToStart(const Segment& segment) {
    constexpr float kBefore = 3.5f;  // s: it settles, and measures a little
    if (segment.Start >= 0) travelled = path.Wrap(segment.Start * path.Length() - kBefore * Bench::Speed);
}

double BenchFlight::DurationOf(const Segment& segment) const {
    if (segment.Seconds > 0) return segment.Seconds;
    return segment.Laps > 0 ? segment.Laps * path.Length() / Bench::Speed : Bench::SegmentSeconds;
}

// Motion blur off and on in turns, all the way.
Routine BenchFlight::MeasureSegment(int s, const Segment& segment, SegmentTexts texts) {
    GoToStart(segment);
    co_await RealSeconds(kModeSettleSeconds);
    const double seconds = DurationOf(segment);
    Bench::LastStatus = Progress(s) + Format(" {0} {1}", segment.Mode, segment.Preset);
    ArmStats preroll;
    co_await Measure(kPrerollSeconds, preroll, {}, nullptr);
    const Before before;
    LogProof(s, segment, texts, preroll, before, seconds);

    ArmStats total;
    std::vector<Phase> lagProfile(static_cast<size_t>(2 * config.BlockFrames));
    co_await Measure(
        seconds, total,
        [&](const ArmStats& window, float middle) {
            Bench::Log(Format("W seg={0} role={1} round={2} tier={3} mode={4} ", s + 1, segment.Role, segment.Round, segment.Tier,
                              segment.Mode) +
                       Format("d={0:0} {1} temp={2:0.0} freq={3} thermal={4}", middle, window,
                              Readings::ReadBatteryTemperatureCached(), Readings::ReadBigCoreFreq(), Bench::ThermalState()));
        },
        &lagProfile);

    Bench::Log(Format("SEGEND seg={0} tier={1} mode={2} arm={3} role={4} {5} ", s + 1, segment.Tier, segment.Mode,
                      OrDash(segment.Arm), segment.Role, total) +
               EndText(before));
    std::string profile;
    for (const Phase& phase : lagProfile)
        profile += (profile.empty() ? "" : ",") + Bench::F(phase.count > 0 ? phase.gpuSum / phase.count : 0, "0.00");
    BenchLog("LAG seg={0} tier={1} mode={2} lag={3} block={4} prof={5}", s + 1, segment.Tier, segment.Mode, config.GpuLag,
             config.BlockFrames, profile);
    Bench::Log(Format("seg {0}/{1} tier={2} preset={3} mode={4} ", s + 1, config.Segments.size(), segment.Tier, segment.Preset,
                      segment.Mode) +
                   Format("off={0:0.00} on={1:0.00} d={2:0.00} q='{3}' {4}", total.Off.Dt(), total.On.Dt(),
                          total.On.Dt() - total.Off.Dt(), Quality::Current().name, Blur::Describe()),
               "MBBENCH");
}

void BenchFlight::LogProof(int s, const Segment& segment, const SegmentTexts& texts, const ArmStats& preroll,
                           const Before& before, double seconds) const {
    const auto [width, height] = BenchPipeline::ScreenSize();
    Bench::Log(
        Format("PROOF seg={0} n={1} role={2} round={3} tier={4} ", s + 1, config.Segments.size(), segment.Role, segment.Round,
               segment.Tier) +
        Format("mode={0} arm={1} {2} preset={3} {4} ", segment.Mode, OrDash(segment.Arm), texts.arm, segment.Preset,
               texts.resolution) +
        Format("screen={0}x{1} {2} ", width, height, MemoryText()) +
        Format("cam={0}x{1} px3d={2} rs={3:0.000} ", width, height, BenchPipeline::Px3D(), Quality::Current().renderScale) +
        Format("hdr={0} post={1} aa={2} msaa={3} ", Quality::Current().hdr && camera->hdr ? 1 : 0, camera->postEffects ? 1 : 0,
               BenchPipeline::AntiAliasing(*camera), Quality::Current().samples) +
        Format("interOff={0} interOn={1} mbLevel={2} ", preroll.Off.Inter(), preroll.On.Inter(), Blur::Level.Value()) +
        Format("mbEnabled={0} gpuTimer={1} ", Blur::Enabled ? 1 : 0, preroll.GpuSamples > 0 ? 1 : 0) +
        Format("targetFps={0} {1}", Time::TargetFrameRate(), ConditionsText(before, segment, seconds, true)));
}

std::string BenchFlight::MemoryText() {
    return Format("rtBytes={0} mem={1}", Counter::Read("Render Textures Bytes").value_or(0),
                  Counter::Read("Total Used Memory").value_or(0));
}

std::string BenchFlight::ConditionsText(const Before& before, const Segment& segment, double seconds, bool withPipeline) const {
    return Format("temp={0:0.0} freq={1} gpuFreq={2} ", before.temperature, before.frequency,
                  Readings::ReadSysFile(Readings::GpuFreqPath)) +
           Format("{0} thermal={1} q={2}", Bench::PlatformText(), Bench::ThermalState(), BenchPipeline::Name()) +
           (withPipeline ? " pipe=" + BenchPipeline::Name() : "") +
           Format(" lodBias={0:0.0} sec={1:0.0} start={2:0.000} d0={3:0}", Quality::Current().lodBias, seconds, segment.Start,
                  travelled);
}

std::string BenchFlight::EndText(const Before& before) {
    const auto [width, height] = BenchPipeline::ScreenSize();
    return MemoryText() + Format(" screenEnd={0}x{1} rsEnd={2:0.000} ", width, height, Quality::Current().renderScale) +
           Format("temp={0:0.0}->{1:0.0} freq={2}->{3}", before.temperature, Readings::ReadBatteryTemperature(), before.frequency,
                  Readings::ReadBigCoreFreq());
}

// --- beside the segments ---

Routine BenchFlight::LogVista() {
    constexpr double kEvery = 2;  // s
    for (;;) {
        co_await RealSeconds(kEvery);
        Bench::Log(VistaProof::Line());
        if (LowKnobs::SandbagMode >= 0) Bench::Log(LowKnobs::SandbagLine());
    }
}

// A hot device slows itself down: the next segment begins when it is nearly as cool as the first one.
Routine BenchFlight::Cooldown() {
    if (Bench::ThermalState() >= 0) {
        if (Bench::ThermalState() <= Bench::ThermalGate) co_return;
        BenchLog("cooldown thermal={0} gate={1}", Bench::ThermalState(), Bench::ThermalGate);
        const double begin = Time::UnscaledNow();
        co_await CooldownUntil([] { return Bench::ThermalState() <= Bench::ThermalGate; }, 30,
                               [] { return Format("thermal={0}", Bench::ThermalState()); });
        BenchLog("cooldown end thermal={0} waited={1:0}", Bench::ThermalState(), Time::UnscaledNow() - begin);
        co_return;
    }
    const float now = Readings::ReadBatteryTemperature();
    if (startTemperature <= 0 || now <= 0 || now - startTemperature <= Bench::MaxTemperatureRise) co_return;
    BenchLog("cooldown temp={0:0.0} start={1:0.0}", now, startTemperature);
    const auto temperature = [] { return Format("temp={0:0.0}", Readings::ReadBatteryTemperature()); };
    co_await CooldownUntil(
        [this] { return Readings::ReadBatteryTemperature() - startTemperature <= Bench::MaxTemperatureRise / 2; }, 15,
        temperature);
    Bench::Log("cooldown end " + temperature());
}

Routine BenchFlight::CooldownUntil(std::function<bool()> isCool, double logEvery, std::function<std::string()> reading) {
    constexpr double kLookEvery = 5;  // s
    HoldCamera(true);
    Bench::LastStatus = "cooldown";
    Blur::Enabled = false;
    const double end = Time::UnscaledNow() + Bench::MaxCooldownSeconds;
    for (double lastLine = Time::UnscaledNow(); Time::UnscaledNow() < end && !isCool();) {
        co_await RealSeconds(kLookEvery);
        if (Time::UnscaledNow() - lastLine < logEvery) continue;
        Bench::Log("cooling " + reading());
        lastLine = Time::UnscaledNow();
    }
    HoldCamera(false);
    Bench::LastStatus = "running";
}
