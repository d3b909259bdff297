#include "bench/run/graphics_bench_game_over.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/loading/graphics_bench_memory.h"
#include "bench/run/race_choice.h"
#include "bench/run/scene_leg.h"
#include "bench/undo.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "career/track.h"
#include "cars/catalogue/all_cars_database.h"
#include "engine/render/quality.h"
#include "engine/services/device.h"
#include "engine/text/words.h"
#include "foundation/events/hubs.h"
#include "foundation/graphics/graphics_log.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/results/game_over_car_snapshot_manager.h"
#include "race/results/game_over_world_releaser.h"

using Bench = CameraMotionBlurBench;
using Memory = GraphicsBenchMemory;

namespace {

constexpr const char* kUsualArm = "c2";
constexpr float kEndlessSeconds = 3600;  // the race's clock shall not end it

std::string Q() { return AsOneWord(Quality::Current().name); }

}  // namespace

GraphicsBenchGameOver::GraphicsBenchGameOver(const BenchConfig& config, std::function<Routine(std::string)> waitGarage)
    : config(config), waitGarage(std::move(waitGarage)) {}

void GraphicsBenchGameOver::ApplyArm(const std::string& arm) {
    const List<std::string> tokens = Split(arm, "+");
    GameOverCarSnapshotManager::IsOpponentCardEnabled = tokens[0] != "c0";
    GameOverCarSnapshotManager::Supersample = tokens[0] == "c4" ? 4 : 2;
    GameOverWorldReleaser::UnloadUnusedAssetsOnRelease = tokens.Contains("u1");
}

Routine GraphicsBenchGameOver::Run() {
    const Undo undo([this] {
        subscriptions.Clear();
        verdict.Clear();
        GameOverWorldReleaser::Probe = nullptr;
        ApplyArm(kUsualArm);
    });
    Subscribe();
    BenchLog("GAMEOVER begin n={0} arms={1} drive={2:0} q={3} memSrc={4} cold={5} {6} version={7}", config.GameOverCycles,
             Join(config.GoArms, ","), config.GoDriveSec, Q(), Memory::FrameFootprintSource, LoadTimeline::Cold ? 1 : 0,
             Bench::PlatformText(), Device::Get().ApplicationVersion());
    co_await waitGarage("start");
    co_await Cycles();
}

Routine GraphicsBenchGameOver::Cycles() {
    const std::string menuScene = GlobalConstantsHolder_SO::Instance()->sceneNames.At(SceneNames::Main_Menu).SceneName;
    for (cycle = 1; cycle <= config.GameOverCycles; ++cycle) {
        const std::string arm = config.GoArms[static_cast<size_t>(cycle - 1) % config.GoArms.size()];
        ApplyArm(arm);
        std::string race;
        if (const std::string problem = SelectRace(race); !problem.empty())
            co_return BenchLog("GAMEOVER i={0} abort {1}", cycle, problem);
        raceStarted = false;
        BenchLog("GAMEOVER i={0} arm={1} phase=menu {2} thermal={3} {4}", cycle, arm, race, Bench::ThermalState(),
                 Memory::Fields());

        const SceneLeg toRace("Racing");
        for (const double end = Time::Real() + RaceStartTimeout; !raceStarted && Time::Real() < end;) co_await NextFrame();
        if (!raceStarted) co_return BenchLog("GAMEOVER i={0} abort race did not start", cycle);

        const double coolEnd = Time::Real() + Bench::MaxCooldownSeconds;
        co_await RealSeconds(config.GoDriveSec);
        for (const double end = Time::Real() + 30; !GraphicsBenchLoadTime::ControlWindowDone && Time::Real() < end;)
            co_await NextFrame();
        while (Bench::ThermalState() > Bench::ThermalGate && Time::Real() < coolEnd) co_await RealSeconds(1);
        const std::string memoryBefore = Memory::Fields();
        co_await RealSeconds(1);
        co_await Window(arm, memoryBefore);

        GlobalVariablesHolder_SO::Instance()->IsInterstitialNeedToShowOnLoading = false;  // a win has an advert follow
        RaceHub::QuitRace();
        const SceneLeg toMenu(menuScene);
        co_await toMenu.Wait();
        co_await waitGarage(Format("gameover{0}", cycle));
    }
    BenchLog("GAMEOVER end n={0} lowMem={1}", config.GameOverCycles, Memory::LowMemoryCount);
}

std::string GraphicsBenchGameOver::SelectRace(std::string& text) const {
    text.clear();
    const Ref<Race_SO_Base> race = OpponentDifficultySettings_SO::Instance()->debugTestRace;
    if (!race) return "no DebugTestRace";
    const List<Ref<CarDatabase_SO>>& cars = AllCarsDatabase_SO::Instance()->items;
    const std::string name = config.Car.empty() ? DefaultCar : config.Car;
    Ref<CarDatabase_SO> car = FindNamed(cars, name);
    if (const auto shown = std::ranges::find(cars, name, &CarDatabase_SO::CarName); !car && shown != cars.end()) car = *shown;
    if (!car) return Format("car '{0}' not found", name);

    TimeTrialObjective::TargetOverrides[race] = kEndlessSeconds;
    ActiveRaceVariablesHolder_SO& variables = *ActiveRaceVariablesHolder_SO::Instance();
    variables.SelectRaceCategory(race->raceCategoryListHolder);
    variables.SelectSinglePlayerRace(race);
    variables.SetSelectedCarDatabase(StockCopyOf(*RacePlayerCarResolver::Resolve(race, car)));
    variables.DifficultyWithStrengthDifference = {Difficulty::NORMAL, 0};
    variables.FillCarListByAI(CopiesOf(race->aICarHolderList));
    text =
        Format("race={0} track={1} car={2} cars={3}", race->name, variables.trackSo ? AsOneWord(variables.trackSo->name) : "null",
               AsOneWord(variables.SelectedCarDatabase()->name), variables.CarList.Count());
    return {};
}

// --- from the finish to the results ---

// Before the races' own listeners, so that an event comes before what they do about it.
void GraphicsBenchGameOver::Subscribe() {
    const auto mark = [this](const char* name) { return [this, name](auto&&...) { record.Mark(name); }; };
    GameOverWorldReleaser::Probe = [this](std::string_view step) { record.Mark(std::string(step)); };
    auto& to = subscriptions;
    to.Add(RaceHub::OnRaceStarted, [this] { raceStarted = true; });
    to.Add(RaceHub::OnGameOverSequenceFinished, mark("seqFinished"));
    to.Add(InGameHub::OnGameOverSnapshotsTaken, mark("snapsTaken"));
    to.Add(InGameHub::OnGameOverSnapshotPhaseEnded, mark("snapPhaseEnded"));
    to.Add(InGameHub::OnGameOverViewCovered, mark("covered"));
    to.Add(InGameHub::OnRaceWorldReleased, Bind<&GraphicsBenchGameOver::OnReleased>(this));
    to.Add(CarHub::OnCarSnapshotProgressStarted, [this](const Ref<Transform>&) {
        record.Mark("captureStart");
        capture.Restart();
    });
    to.Add(CarHub::OnCarSnapshotProgressFinished, [this](const Ref<Transform>&) {
        captureMs = capture.Ms();
        record.Mark("captureEnd");
    });
    to.Add(Scenes::OnUnloaded,
           [this](const Ref<Scene>& scene) { record.Mark("unloaded:" + Replace(AsOneWord(scene->name), "|", "/")); });
}

void GraphicsBenchGameOver::OnFinalize() {
    record.Mark("finalizeSaves");
    for (const Ref<ObjectiveBase>& objective : ActiveRaceVariablesHolder_SO::Instance()->PlayedRace->Objectives())
        objective->ForceAchieved();
}

void GraphicsBenchGameOver::OnReleased() {
    record.Mark("released");
    released |= record.IsRecording();
}

Routine GraphicsBenchGameOver::Window(std::string arm, std::string fieldsBefore) {
    // The race's own judges have joined by now, so theirs is there before it is changed.
    verdict.Add(InGameHub::OnFinalizeObjectiveStates, Bind<&GraphicsBenchGameOver::OnFinalize>(this));
    released = false;
    captureMs = -1;
    const int memoryBefore = Memory::FrameFootprintMB();
    record.Begin();
    record.Mark("end");
    ReferenceManager_RacingSystem::Instance()->EndRaceForPlayer();
    for (double releasedAt = std::numeric_limits<double>::max();
         record.Now() < std::min(WindowTimeout, releasedAt + PostReleaseSeconds);) {
        co_await NextFrame();
        record.AddFrame(Memory::FrameFootprintMB());
        if (released) releasedAt = std::min(releasedAt, record.Now());
    }
    record.End();
    verdict.Clear();
    LogWindow(arm, memoryBefore, fieldsBefore);
}

void GraphicsBenchGameOver::LogWindow(const std::string& arm, int memoryBefore, const std::string& fieldsBefore) const {
    const std::string fieldsAfter = Memory::Fields();
    const int base = record.BaseFrame();
    for (const auto& [name, at, frame] : record.Events())
        BenchLog("GOEV i={0} ev={1} tMs={2:0} f={3}", cycle, name, at * 1000, frame - base);
    for (const auto& [number, at, ms, memoryMB] : record.Frames()) {
        const std::string tags = record.Tags(number), before = record.Tags(number - 1);
        if (ms < SequenceRecord::FrameLineMs && tags == "-" && before == "-") continue;
        BenchLog("GOFRAME i={0} f={1} tMs={2:0} dtMs={3:0.0} memMB={4} tags={5} prev={6}", cycle, number - base, at * 1000, ms,
                 memoryMB, tags, before);
    }

    const SequenceRecord::Figures sum = record.Measure(memoryBefore);
    const std::string frames = Format(
        "frames={0} released={1} maxMs={2:0.0} maxF={3} maxTags={4} maxPrev={5} p50={6:0.0} p95={7:0.0} n25={8} n33={9} n50={10} "
        "n100={11} over33Ms={12:0} captureMs={13:0.0}",
        record.Frames().Count(), released ? 1 : 0, sum.maxMs, sum.maxFrame - base, record.Tags(sum.maxFrame),
        record.Tags(sum.maxFrame - 1), sum.p50, sum.p95, sum.n25, sum.n33, sum.n50, sum.n100, sum.over33Ms, captureMs);
    const std::string times =
        Format("endToCovered={0} endToPhase={1} endToRelease={2} endToReleased={3}", record.Since("covered"),
               record.Since("snapPhaseEnded"), record.Since("releaseCars"), record.Since("released"));
    const std::string settings =
        Format("memPre={0} memMax={1} memMaxF={2} memPost={3} opp={4} ss={5} uua={6} win=1", memoryBefore, sum.memMax,
               sum.memMaxFrame, sum.memPost, GameOverCarSnapshotManager::IsOpponentCardEnabled ? 1 : 0,
               GameOverCarSnapshotManager::Supersample, GameOverWorldReleaser::UnloadUnusedAssetsOnRelease ? 1 : 0);
    BenchLog("GAMEOVER i={0} arm={1} phase=sum {2} {3} {4} q={5} thermal={6} pssPre[{7}] pssPost[{8}]", cycle, arm, frames, times,
             settings, Q(), Bench::ThermalState(), fieldsBefore, fieldsAfter);
}
