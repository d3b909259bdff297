#include "bench/run/graphics_bench_auto_run.h"

#include <filesystem>

#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/gameplay_probe.h"
#include "bench/loading/graphics_bench_load_time.h"
#include "bench/loading/graphics_bench_memory.h"
#include "bench/probes/frame_capture.h"
#include "bench/probes/graphics_bench_hitch_probe.h"
#include "bench/probes/graphics_state_probes.h"
#include "bench/tiers/settings_snapshot.h"
#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/platform/window.h"
#include "engine/render/screen.h"
#include "engine/storage/files.h"
#include "engine/text/words.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "graphics/adaptation/in_race_upgrade_guard.h"
#include "graphics/adaptation/memory_pressure_brake.h"
#include "graphics/warmup/pso_warmup.h"
#include "presentation/warmup/race_draw_warmup.h"

namespace {

constexpr int kFramesPerPicture = 60;  // of a run that does not wait

const AtStart lookForSwitchFile(StartMoment::AfterFirstScene, &GraphicsBenchAutoRun::Bootstrap);

// A file asks for one run: it is put aside before anything can go wrong.
std::optional<std::string> TakeSwitchFile() {
    const std::string path = Files::PersistentFolder() + "/" + GraphicsBenchAutoRun::ConfigFileName;
    std::optional<std::string> text = Files::Read(path);
    if (text) std::filesystem::rename(path, path + ".used");
    return text;
}

// With a window the game goes on as always; without one nobody could play or leave it.
void Refuse(const std::string& problem) {
    BenchLog("autorun abort cfg {0}", problem);
    if (!Window::IsOpen()) throw StartError(Format("{0} is refused: {1}", GraphicsBenchAutoRun::ConfigFileName, problem));
}

template <class Mode>
Mode ModeNamed(std::string_view name) {
    for (const Mode mode : EnumValues<Mode>())
        if (EqualIgnoringCase(EnumName(mode), name)) return mode;
    throw std::invalid_argument(Format("There is no mode \"{0}\"", name));
}

}  // namespace

void GraphicsBenchAutoRun::Bootstrap() {
    const Options& options = Program::GetOptions();
    if (!kDebugBuild || !options.scene.empty() || !options.preview.empty()) return;
    std::optional<std::string> text;
    try {
        text = TakeSwitchFile();
    } catch (const std::exception& error) {
        return Refuse("read failed " + TypeName(typeid(error)));
    }
    if (!text) return;

    BenchConfig config;
    std::string summary;
    if (!CameraMotionBlurBench::TryParseConfig(*text, config, summary)) return Refuse(summary);
    BenchLog("cfg {0}", summary);
    ApplyStartOptions(config);

    const auto object = SceneObject::Make("GraphicsBenchAutoRun");
    Scenes::KeepAcrossScenes(*object);
    object->Add<GraphicsBenchAutoRun>()->config = std::move(config);
}

void GraphicsBenchAutoRun::ApplyStartOptions(const BenchConfig& config) {
    // Without a window nobody draws unasked. Where frames all last equally long, only recorded states are worth some pictures.
    if (!Window::IsOpen()) {
        Screen::SetWatched(!Clocks::DrivenByHand() || config.Trace);
        if (Clocks::DrivenByHand()) Screen::SetInterval(kFramesPerPicture);
    }

    Window::PlayOnWhenLeft();
    GraphicsBenchMemory::Install();
    GraphicsBenchLoadTime::Configure(config);
    GraphicsBenchLoadTime::Install();
    GraphicsBenchTrackReflFirst::Install();
    if (config.ShaderChunks >= 0) BenchLog("SHADERCHUNKS override={0} was={0}", -1);  // shaders are not loaded in chunks
    if (config.GuardAvailMB >= 0)
        InRaceUpgradeGuard::AvailableMB =
            MemoryPressureBrake::AvailableMB = [megabytes = config.GuardAvailMB] { return megabytes; };
    BenchLog(Culture::Device(), "MEMPOINT at=boot t={0:0.0} {1}", Time::Real(), GraphicsBenchMemory::Fields());

    if (!config.Warmup.empty()) WarmUp(config.Warmup);
    if (!config.PsoWarm.empty()) PsoWarmup::Override = ModeNamed<PsoWarmup::Mode>(config.PsoWarm);
    if (config.PsoWarmSlice > 0) PsoWarmup::SliceOverride = config.PsoWarmSlice;
    if (config.PsoWarmBudget >= 0) PsoWarmup::BudgetOverride = config.PsoWarmBudget;
    if (config.Trace) BeginTrace();
    if (config.Trace && config.PsoNew) GraphicsBenchPsoNew::Install();
    if (config.Vup) GraphicsBenchVariantUploads::Install();
    if (!config.DrawWarm.empty()) {
        RaceDrawWarmup::Override = ModeNamed<RaceDrawWarmup::Mode>(config.DrawWarm);
        if (!config.DrawWarmFilter.empty()) RaceDrawWarmup::Filter = config.DrawWarmFilter;
        RaceDrawWarmup::LiveLayout = config.DrawWarmLive;
        RaceDrawWarmup::Sink = [](const std::string& text) { CameraMotionBlurBench::Log(text); };
    }
}

// --- from scene to scene ---

void GraphicsBenchAutoRun::OnEnable() {
    subscriptions.Add(CommonHub::OnSceneReadyToPlay, Bind<&GraphicsBenchAutoRun::OnSceneReadyToPlay>(this), kPictureWhenReady);
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&GraphicsBenchAutoRun::OnRaceStarted>(this));
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&GraphicsBenchAutoRun::OnRaceEnd>(this));
}

void GraphicsBenchAutoRun::Start() { Run(Watchdog()); }

void GraphicsBenchAutoRun::Run(Routine routine) {
    if (!isOver) StartRoutine(Guard(std::move(routine)));
}

Routine GraphicsBenchAutoRun::Guard(Routine routine) {
    try {
        co_await routine;
    } catch (const std::exception& error) {
        Abort(error.what());
    }
}

Routine GraphicsBenchAutoRun::Watchdog() {
    const double end = Time::Real() + BootTimeout;
    while (!benchStarted && Time::Real() < end) co_await NextFrame();
    if (!benchStarted) Abort(Format("timeout raceRequested={0} raceStarted={1}", raceRequested, raceStarted));
}

void GraphicsBenchAutoRun::OnSceneReadyToPlay() {
    const std::string& scene = GlobalVariablesHolder_SO::Instance()->CurrentSceneName;
    BenchLog("autorun sceneReady scene={0} bench={1}", scene, CameraMotionBlurBench::Running());
    if (benchStarted) {
        if (CameraMotionBlurBench::Running()) Abort("scene changed during bench");
    } else if (!raceRequested) {
        if (GlobalConstantsHolder_SO::IsMainMenuScene(scene)) Run(EnterRace());
    } else if (GlobalConstantsHolder_SO::IsRaceScene(scene)) {
        if (config.MipTraceSeconds > 0) Run(FrameCapture::MipTrace(config.MipTraceSeconds, [this] { return raceStarted; }));
        Run(StartBenchWhenRaceStarts());
    }
}

void GraphicsBenchAutoRun::OnRaceStarted() {
    raceStarted = true;
    BenchLog("autorun raceStarted");
}

void GraphicsBenchAutoRun::OnRaceEnd() {
    raceEndAt = Time::Real();
    const Ref<GraphicsBenchAutoDrive>& drive = GraphicsBenchAutoDrive::Instance;
    BenchLog(Culture::Device(), "autorun raceEnd t={0:0.0} d={1:0}", raceEndAt, drive ? drive->Distance : -1);
    if (CameraMotionBlurBench::Running()) Abort("race ended during bench");
}

// --- the end ---

void GraphicsBenchAutoRun::Abort(const std::string& reason) {
    if (std::exchange(isOver, true)) return;
    BenchLog("autorun abort {0}", reason);
    StopAllRoutines();
    CameraMotionBlurBench::Stop();
    GameplayProbe::EndAll("abort");
    GraphicsBenchHitchProbe::LogSummary();
    PlayersSettings::GiveBack();
    SaveTrace();
    StartRoutine(Quit());
}

void GraphicsBenchAutoRun::OnBenchDone() {
    if (std::exchange(isOver, true)) return;
    GraphicsBenchHitchProbe::LogSummary();
    PlayersSettings::GiveBack();
    SaveTrace();
    if (config.QuitWhenDone) StartRoutine(Quit());
}

void GraphicsBenchAutoRun::RestoreSettings() const {
    if (!PlayersSettings::AreKept()) return;
    PlayersSettings::GiveBack();
    BenchLog("restore settings={0}", BenchSettingsSnapshot::Capture());
}

Routine GraphicsBenchAutoRun::Quit() {
    co_await RealSeconds(2);
    BenchLog("quit requested");
    Loop::Quit();
}
