// What a run does while the car is driven, or stands in the garage: every frame a little, every 30 s a status.
#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/gameplay_probe.h"
#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/pipeline.h"
#include "bench/knobs/vista_proof.h"
#include "bench/loading/graphics_bench_memory.h"
#include "bench/probes/graphics_bench_hitch_probe.h"
#include "bench/probes/secondary_camera_probe.h"
#include "bench/run/arm_cycle.h"
#include "bench/run/graphics_bench_auto_run.h"
#include "bench/stopwatch.h"
#include "bench/tiers/settings_snapshot.h"
#include "engine/render/quality.h"
#include "engine/services/device.h"
#include "foundation/graphics/graphics_log.h"
#include "graphics/adaptation/memory_pressure_brake.h"

using Bench = CameraMotionBlurBench;

namespace {

constexpr double kStatusSeconds = 30, kVistaSeconds = 2, kEquivalenceSeconds = 10;

}  // namespace

class GraphicsBenchAutoRun::Drive {
public:
    explicit Drive(GraphicsBenchAutoRun& run) : run(run), config(run.config) {}

    Routine Prepare();
    bool IsOver() const { return Time::Real() >= end || (drive && drive->Done); }
    Routine Frame();
    Routine End();

private:
    Routine ApplySettings();
    void LogStart() const;
    void InstallDriver();
    void Begin();

    double Elapsed() const { return Time::Real() - start; }
    std::string DriveStatus() const { return drive ? drive->Status : "garage"; }
    void RemoveDriverAtRaceEnd();
    void ProveVista();
    void SwitchTier();
    void PressMemory();
    void CompareSecondaryCameras();
    void TellStatus();
    void TellState();  // the first frame of a status ...
    void TellKnobs();  // ... the second; the third is the probes'
    void TellMemory();

    GraphicsBenchAutoRun& run;
    const BenchConfig& config;
    const bool garage = config.Scene == "garage";
    Ref<GraphicsBenchAutoDrive> drive;  // none in the garage, and none once it has left
    const List<std::string> paintArms = ArmCycle::CarPaintArms(config.AbKnobs);
    std::optional<ArmCycle> arms;
    double start = 0, end = 0, nextStatus = 0, nextVista = 0;  // s of real time
    bool equivalenceDone = !config.SecEq;
    bool switchDone = config.SwitchTierTo.empty() || config.SwitchTierAtSec <= 0;
    bool lowMemDone = config.LowMemAtSec <= 0;
    bool postEnd = config.Race == "speedtrap";  // the driver leaves when the race ends
    int statusStage = 0;
    bool statusPending = false;          // memory is being read in the background
    Stopwatch statusWatch, workerWatch;  // what our own work costs: it shall not pass for the game's
};

Routine GraphicsBenchAutoRun::GameplayDrive() {
    Drive drive(*this);
    co_await drive.Prepare();
    for (; !drive.IsOver(); co_await NextFrame()) co_await drive.Frame();
    co_await drive.End();
    BenchLog("DONE");
    OnBenchDone();
}

// --- before it ---

Routine GraphicsBenchAutoRun::Drive::Prepare() {
    co_await ApplySettings();
    BenchLog(Culture::Device(), "MEMPOINT at=raceStart t={0:0.0} {1}", Time::Real(), GraphicsBenchMemory::Fields());
    GraphicsBenchMemory::LogRegions("raceStart");
    LogResident("raceStart");
    if (run.WantsSnapshot("raceStart")) run.TakeSnapshot("raceStart");
    for (const double coolEnd = Time::Real() + Bench::MaxCooldownSeconds;
         Bench::ThermalState() > Bench::ThermalGate && Time::Real() < coolEnd;)
        co_await RealSeconds(1);

    LogStart();
    SecondaryCameraProbe::Install();
    InstallDriver();
    GameplayProbe::BeginAll(config, drive.Get());
    GameplayProbe::TellAll(config, "start");
    if (!paintArms.empty()) co_await CarPaintKnob::WarmUp(paintArms, std::max(config.AbSettleFrames, 10));
    co_await GameplayProbe::BeforeDrive(config);
    if (config.TraceSplit) run.SaveTracePre();
    VistaProof::Line();  // the first one looks for the scenery
    GraphicsBenchHitchProbe::Install(config.HitchMs);
    Begin();
}

Routine GraphicsBenchAutoRun::Drive::ApplySettings() {
    if (!config.ApplyAtMenu && !(config.GameTier.empty() && config.GameCustom.empty())) {
        run.ApplyGameSettings();
        co_await RealSeconds(Bench::TierSettleSeconds);
    }
    LowKnobs::TrafficSetter = SetTraffic;
    if (!config.LowKnobs.empty()) {
        BenchLog("LOWKNOBS spec={0} applied {1}", config.LowKnobs, LowKnobs::Apply(config.LowKnobs));
        co_await RealSeconds(Bench::TierSettleSeconds);
    }
    if (!config.ApplyAtMenu) GraphicsBenchMemory::AllocBallast(config.BallastMB, "drive");
}

void GraphicsBenchAutoRun::Drive::LogStart() const {
    traceQuality = Quality::Current().name;
    const auto [width, height] = BenchPipeline::ScreenSize();
    BenchLog("MANUAL start drive={0} sec={1:0} q={2} settings={3} screen={4}x{5} targetFps={6} {7} thermal={8} version={9}",
             config.AutoDrive ? "auto" : "manual", config.ManualSeconds, AsOneWord(traceQuality),
             BenchSettingsSnapshot::Capture(), width, height, Time::TargetFrameRate(), Bench::PlatformText(),
             Bench::ThermalState(), Device::Get().ApplicationVersion());
    BenchLog("STATE {0}", RenderStateText());
    BenchLog("{0}", Bench::VistaGroundText());
}

void GraphicsBenchAutoRun::Drive::InstallDriver() {
    if (!garage)
        drive = GraphicsBenchAutoDrive::Install(config.AutoDrive, config.AutoKmh, config.AutoMeters, config.AutoPasses,
                                                config.AutoLane, config.AutoStart, config.Hold);
    if (!drive) return;
    if (config.AutoOffset != 0) drive->SetOffset(config.AutoOffset, config.AutoOffsetFrom, config.AutoOffsetTo);
    drive->Follow = config.AutoFollow;
}

void GraphicsBenchAutoRun::Drive::Begin() {
    start = Time::Real();
    end = start + config.ManualSeconds;
    nextStatus = start + kStatusSeconds;
    nextVista = start + kVistaSeconds;
    if (!config.AbKnobs.empty())
        arms.emplace(config.AbKnobs, config.AbBlockSeconds, config.AbSettleSeconds, config.AbSettleFrames, start);
}

// --- each frame ---

Routine GraphicsBenchAutoRun::Drive::Frame() {
    RemoveDriverAtRaceEnd();
    if (arms) arms->Tick(Time::Real());
    GraphicsBenchMemory::SampleGameplayFrame();
    ProveVista();
    co_await GameplayProbe::FrameOfAll(config, drive.Get());
    SwitchTier();
    PressMemory();
    CompareSecondaryCameras();
    TellStatus();
    TellMemory();
}

void GraphicsBenchAutoRun::Drive::RemoveDriverAtRaceEnd() {
    if (!postEnd || run.raceEndAt <= 0) return;
    postEnd = false;
    GraphicsBenchAutoDrive::Uninstall();
    drive = nullptr;
    end = std::min(end, run.raceEndAt + config.PostEndSeconds);
    BenchLog(Culture::Device(), "autorun postEnd drive removed until t={0:0.0}", end);
}

void GraphicsBenchAutoRun::Drive::ProveVista() {
    if (Time::Real() < nextVista) return;
    nextVista += kVistaSeconds;
    GraphicsBenchHitchProbe::MarkProbe("vista");
    BenchLog("{0}", VistaProof::Line());
    if (LowKnobs::SandbagMode >= 0) BenchLog("{0}", LowKnobs::SandbagLine());
}

void GraphicsBenchAutoRun::Drive::SwitchTier() {
    if (switchDone || Elapsed() < config.SwitchTierAtSec) return;
    switchDone = true;
    run.Run(run.TierSwitch(Elapsed()));
}

void GraphicsBenchAutoRun::Drive::PressMemory() {
    if (lowMemDone || Elapsed() < config.LowMemAtSec) return;
    lowMemDone = true;
    GraphicsBenchMemory::LogRegions("beforeBrake");
    MemoryPressureBrake::Trigger(Format("bench@{0:0}s", Elapsed()));
    run.Run(run.LogRegionsAfter("afterBrake", 6));
}

void GraphicsBenchAutoRun::Drive::CompareSecondaryCameras() {
    if (equivalenceDone || Elapsed() < kEquivalenceSeconds) return;
    equivalenceDone = true;
    GraphicsBenchHitchProbe::MarkProbe("secEq");
    SecondaryCameraProbe::RunEquivalence();
}

// Spread over three frames, so that none of them gets long.
void GraphicsBenchAutoRun::Drive::TellStatus() {
    if (statusStage == 0 && Time::Real() < nextStatus) return;
    const int stage = statusStage;
    statusStage = (stage + 1) % 3;
    GraphicsBenchHitchProbe::MarkProbe(stage == 0 ? "status" : stage == 1 ? "status2" : "status3");
    statusWatch.Restart();
    if (stage == 0) return TellState();
    if (stage == 1) TellKnobs();
    else GameplayProbe::TellAll(config, Format("t{0:0}", Elapsed()));
    BenchLog(Culture::Device(), "PROBECOST at=status{0} mainMs={1:0.00}", stage + 1, statusWatch.Ms());
}

void GraphicsBenchAutoRun::Drive::TellState() {
    nextStatus += kStatusSeconds;
    workerWatch.Restart();
    GraphicsBenchMemory::BeginStatusSample();
    statusPending = true;
    const double sampled = statusWatch.Ms();
    const std::string traffic = drive ? drive->TrafficText() : "";
    const double counted = statusWatch.Ms();
    const std::string state = RenderStateText();
    const double looked = statusWatch.Ms();
    BenchLog("MANUAL status {0} thermal={1}", drive ? drive->Status + " " + traffic : "garage", Bench::ThermalState());
    BenchLog("STATE {0}", state);
    const double logged = statusWatch.Ms();
    BenchLog(Culture::Device(),
             "PROBECOST at=status mainMs={0:0.00} threadMs={1:0.00} trafficMs={2:0.00} stateMs={3:0.00} logMs={4:0.00}", logged,
             sampled, counted - sampled, looked - counted, logged - looked);
}

void GraphicsBenchAutoRun::Drive::TellKnobs() {
    if (!arms) BenchLog("KNOBS live t={0:0} {1}", Elapsed(), LowKnobs::Readback());
}

void GraphicsBenchAutoRun::Drive::TellMemory() {
    std::string fields, regions;
    if (!statusPending || !GraphicsBenchMemory::TryEndStatusSample(fields, regions)) return;
    statusPending = false;
    const int workerMs = static_cast<int>(workerWatch.Ms());
    statusWatch.Restart();
    GraphicsBenchHitchProbe::MarkProbe("mem");
    SecondaryCameraProbe::LogSummary(fields, regions);
    BenchLog(Culture::Device(), "PROBECOST at=mem mainMs={0:0.00} workerWaitMs={1}", statusWatch.Ms(), workerMs);
}

// --- after it ---

Routine GraphicsBenchAutoRun::Drive::End() {
    if (arms) arms->End();
    if (!paintArms.empty()) CarPaintKnob::ReleaseAll();
    SecondaryCameraProbe::LogSummary();
    SecondaryCameraProbe::Uninstall();
    BenchLog("MANUAL end done={0} sec={1:0} {2} thermal={3}", drive && drive->Done, Elapsed(), DriveStatus(),
             Bench::ThermalState());
    GameplayProbe::TellAll(config, "end");
    GameplayProbe::EndAll("end");
    GraphicsBenchHitchProbe::LogSummary();
    BenchLog("{0}", LogCostLine());
    GraphicsBenchAutoDrive::Uninstall();
    co_await GameplayProbe::AfterDrive(config);
    run.RestoreSettings();
}
