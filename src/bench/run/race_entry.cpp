// From the main menu into what is measured.
#include "bench/loading/graphics_bench_bundle_micro.h"
#include "bench/loading/graphics_bench_load_time.h"
#include "bench/loading/graphics_bench_memory.h"
#include "bench/probes/graphics_bench_hitch_probe.h"
#include "bench/run/graphics_bench_auto_run.h"
#include "bench/run/graphics_bench_game_over.h"
#include "bench/run/race_choice.h"
#include "bench/tiers/settings_snapshot.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "career/progression/calculate_difficulty.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "career/track.h"
#include "cars/catalogue/all_cars_database.h"
#include "engine/services/device.h"
#include "engine/text/words.h"
#include "foundation/helpers/resource_reference.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/scenes/load_policy.h"
#include "graphics/quality/auto_graphic_settings_manager.h"
#include "graphics/quality/graphics_quality_levels.h"
#include "graphics/warmup/pso_warmup_set.h"
#include "presentation/warmup/race_draw_warmup.h"
#include "race/objectives/objectives.h"
#include "traffic/spawning/traffic_controller.h"
#include "ui/framework/core/ui_events.h"

namespace {

constexpr float kTestRaceDifficulty = 1.5f;
constexpr float kTestRaceSeconds = 3600;  // the clock of a duel shall not end it

template <class T>
std::string NameOf(const Ref<T>& asset) {
    return asset ? asset->name : "null";
}

struct RaceChoice {
    Ref<Race_SO_Base> race;
    Ref<RaceCategoryListHolder_SO> series;
    std::string problem;
};

RaceChoice ChooseTestRace(const Ref<Race_SO_Base>& race, const char* name) {
    if (!race) return {.problem = Format("no {0}", name)};
    return {race, race->raceCategoryListHolder};
}

RaceChoice ChooseFreeRide() {
    const Ref<ChapterHolder_SO> chapter = AllRaceListHolders_SO::Instance()->allChaptersHolder->GetShownChapterHolder();
    for (const Ref<ChapterRaceCategoryListHolder_SO>& series : chapter->GetAllRaceCategoryListHolders())
        if (series && series->raceCategory == RaceCategory::FreeRide)
            return {ActiveRaceVariablesHolder_SO::Instance()->ResolveSelectedRace(series), series};
    return {.problem = "no FreeRide category in active chapter"};
}

RaceChoice ChooseRace(const std::string& kind) {
    const OpponentDifficultySettings_SO& settings = *OpponentDifficultySettings_SO::Instance();
    if (kind == "speedtrap") return ChooseTestRace(settings.debugSpeedTrapTestRace, "DebugSpeedTrapTestRace");
    if (kind == "h2h") return ChooseTestRace(settings.debugTestRace, "DebugTestRace");
    if (kind == "escape") return ChooseTestRace(settings.debugPoliceTestRace, "DebugPoliceTestRace");
    return ChooseFreeRide();
}

}  // namespace

Ref<CarDatabase_SO> StockCopyOf(const CarDatabase_SO& car) {
    const Ref<CarDatabase_SO> copy = car.CloneForRace();
    copy->SetToDefaultValues();
    return copy;
}

List<Ref<AICarHolder>> CopiesOf(const List<Ref<AICarHolder>>& holders) {
    List<Ref<AICarHolder>> copies;
    for (const Ref<AICarHolder>& holder : holders) {
        const auto& copy = copies.emplace_back(New<AICarHolder>());
        copy->driver = holder->driver;
        copy->carDatabase = holder->carDatabase ? StockCopyOf(*holder->carDatabase) : nullptr;
        copy->CarPlayerType = CarPlayerType::AI;
    }
    return copies;
}

std::string GraphicsBenchAutoRun::SelectFreeRide(std::string& text) const {
    ActiveRaceVariablesHolder_SO& variables = *ActiveRaceVariablesHolder_SO::Instance();
    const auto [race, series, problem] = ChooseRace(config.Race);
    if (!problem.empty()) return problem;
    const bool isTrap = config.Race == "speedtrap", hasRivals = config.Race == "h2h" || config.Race == "escape";
    if (config.Race == "h2h") TimeTrialObjective::TargetOverrides[race] = kTestRaceSeconds;
    variables.SelectRaceCategory(series);
    variables.SelectSinglePlayerRace(race);

    if (!config.Track.empty()) {
        const Ref<Track_SO> track = FindNamed(race->PossibleTracks(), config.Track);
        if (!track) return Format("track '{0}' not in {1}", config.Track, race->name);
        variables.trackSo = track;
    }

    const AllCarsDatabase_SO& cars = *AllCarsDatabase_SO::Instance();
    const Ref<CarDatabase_SO> chosen =
        config.Car.empty() ? RacePlayerCarResolver::Resolve(race, cars.ActiveCarDatabase()) : FindNamed(cars.items, config.Car);
    if (!chosen && !config.Car.empty()) return Format("car '{0}' not found", config.Car);
    const Ref<CarDatabase_SO> car = chosen ? StockCopyOf(*chosen) : nullptr;
    variables.SetSelectedCarDatabase(car);

    if (isTrap || hasRivals) {
        variables.DifficultyWithStrengthDifference = {OpponentDifficultySettings_SO::GetDifficultyBand(kTestRaceDifficulty), 0};
        variables.FillCarListByAI(isTrap ? List<Ref<AICarHolder>>() : CopiesOf(race->aICarHolderList));
    } else {
        variables.DifficultyWithStrengthDifference = CalculateDifficulty::Calculate(car, race);
        variables.FillCarListByAI(race->aICarHolderList);
    }
    text = Format("race={0} track={1} car={2}", race->name, NameOf(variables.trackSo), NameOf(car));
    return {};
}

Routine GraphicsBenchAutoRun::EnterRace() {
    raceRequested = true;
    co_await RealSeconds(MenuSettleSeconds);
    const GlobalVariablesHolder_SO& game = *GlobalVariablesHolder_SO::Instance();
    for (const double end = Time::Real() + TutorialTimeout; game.IsMainTutorialGroupActive && Time::Real() < end;)
        co_await NextFrame();
    if (game.IsMainTutorialGroupActive) co_return Abort("main tutorial active");

    std::string enterText;
    if (const std::string problem = SelectFreeRide(enterText); !problem.empty()) co_return Abort(problem);
    if (config.ApplyAtMenu || !config.CamMode.empty()) co_await ApplyAtMenu();
    BenchLog(Culture::Device(), "MEMPOINT at=menu t={0:0.0} {1}", Time::Real(), GraphicsBenchMemory::Fields());
    GraphicsBenchMemory::LogRegions("menu");
    LogResident("menu");
    if (WantsSnapshot("menu")) TakeSnapshot("menu");

    if (!config.BundleMicro.empty()) {
        benchStarted = true;
        co_await GraphicsBenchBundleMicro::Run(config.BundleMicro, config.MicroReps, config.MicroSets);
        PlayersSettings::GiveBack();
        BenchLog("DONE");
        OnBenchDone();
    } else if (config.LoadCycles > 0) {
        benchStarted = true;
        co_await LoadCycles();
    } else if (config.GameOverCycles > 0) {
        benchStarted = true;
        if (config.Hitch) GraphicsBenchHitchProbe::Install(config.HitchMs);
        const auto races = New<GraphicsBenchGameOver>(config, [this](std::string at) { return WaitGarage(std::move(at)); });
        co_await races->Run();
        RestoreSettings();
        BenchLog("DONE");
        OnBenchDone();
    } else if (config.Scene != "garage") {
        BenchLog("autorun enterRace {0}", enterText);
        Quenbrel::UI::EventManager::LoadScene("Racing", false, false);
    } else {
        co_await RealSeconds(RaceSettleSeconds);
        BenchLog("autorun garage stay scene={0}", game.CurrentSceneName);
        benchStarted = true;
        co_await GameplayDrive();
    }
}

Routine GraphicsBenchAutoRun::ApplyAtMenu() {
    PlayersSettings::Keep();
    if (!config.CamMode.empty()) CameraMotionBlurBench::ApplyCameraMode(config.CamMode);
    if (config.ApplyAtMenu) ApplyGameSettings();
    co_await NextFrame();
    if (config.AsyncUploadMB > 0) {
        const int before = std::exchange(LoadPolicy::LoadUploadBufferMB, config.AsyncUploadMB);
        BenchLog("ASYNCUPLOAD mb={0} was={1} persistent=False", LoadPolicy::LoadUploadBufferMB, before);
    }
    if (config.ApplyAtMenu) GraphicsBenchMemory::AllocBallast(config.BallastMB, "menu");
    BenchLog("autorun menuApply settings={0} {1}", BenchSettingsSnapshot::Capture(), RenderStateText());
}

Routine GraphicsBenchAutoRun::StartBenchWhenRaceStarts() {
    if (!config.DrawWarm.empty()) co_await WarmUpDrawing();
    for (const double end = Time::Real() + RaceStartTimeout; !raceStarted && Time::Real() < end;) co_await NextFrame();
    if (!raceStarted) BenchLog("autorun raceStarted not seen, starting bench anyway");
    co_await RealSeconds(RaceSettleSeconds);
    benchStarted = true;
    if (config.ManualSeconds > 0) {
        co_await GameplayDrive();
        co_return;
    }
    if (config.Hitch) GraphicsBenchHitchProbe::Install(config.HitchMs);
    CameraMotionBlurBench::Begin(config, {}, SetTraffic, SetTrafficAnchor, [this] { OnBenchDone(); });
}

// With the states that were recorded for this tier.
Routine GraphicsBenchAutoRun::WarmUpDrawing() {
    const int tier = GraphicsQualityLevels::CurrentTier();
    const Ref<PsoWarmupSet_SO> set = Assets::Load<PsoWarmupSet_SO>(PsoWarmupSet_SO::ResourcePath);
    const PsoWarmupSet_SO::Entry* entry = set ? set->Find(GraphicsQualityLevels::PlatformPrefix, tier) : nullptr;
    const std::optional<std::string> trace = entry && entry->trace ? std::optional(entry->trace->text) : std::nullopt;
    const std::string key = entry && entry->hash.size() >= 8 ? entry->hash.substr(0, 8) : "-";
    co_await RaceDrawWarmup::Run(trace, Format("{0}.{1}", GraphicsQualityLevels::PlatformPrefix, tier), key);
}

Routine GraphicsBenchAutoRun::WaitGarage(std::string at) const {
    const double begin = Time::Real();
    while (!GraphicsBenchLoadTime::GarageAfterLast && Time::Real() < begin + 60) co_await NextFrame();
    BenchLog("LOADCYCLE garage at={0} seen={1} waitMs={2:0}", at, GraphicsBenchLoadTime::GarageAfterLast,
             (Time::Real() - begin) * 1000);
    co_await RealSeconds(LoadSettleSeconds);
}

// --- settings ---

void GraphicsBenchAutoRun::ApplyGameSettings() const {
    if (!config.GameCustom.empty()) CameraMotionBlurBench::ApplyCustom(config.GameCustom);
    else if (!config.GameTier.empty())
        CameraMotionBlurBench::ApplyTier(config.GameTier == "First" ? FirstLaunchTier() : config.GameTier, config.FpsBench0);
}

// This machine's own, or that of the phone that the switch file names.
std::string GraphicsBenchAutoRun::FirstLaunchTier() const {
    struct {
        const char* platform;
        std::string gpu;
        int memoryMB, sdk, tier;
    } device;
    if (config.Levels == "ios") {
        device = {"ios", "Apple A15 GPU", 5650, -1, 1};
        if (!AutoGraphicSettingsManager::SecondaryCameraGuardActive())
            device.tier = AutoGraphicSettingsManager::IosFirstLaunchTier(device.gpu);
    } else if (config.Levels == "android") {
        device = {"android", "Adreno (TM) 618", 5730, 31, 0};
        device.tier = AutoGraphicSettingsManager::AndroidFirstLaunchTier(device.gpu, device.sdk, device.memoryMB);
    } else {
        const Device& here = Device::Get();
        device = {"android", here.GraphicsCard(), static_cast<int>(here.Memory().total >> 20), -1,
                  AutoGraphicSettingsManager::DeviceFirstLaunchTier()};
    }
    const char* tier = CameraMotionBlurBench::TierNames[device.tier];
    BenchLog("FIRSTTIER gpu='{0}' ram={1} sdk={2} platform={3} emulated={4} tier={5}", device.gpu, device.memoryMB, device.sdk,
             device.platform, config.Levels.empty() ? 0 : 1, tier);
    return tier;
}

// --- traffic ---

void GraphicsBenchAutoRun::SetTraffic(bool active) {
    if (const auto traffic = Scenes::FindFirst<TrafficController>()) traffic->ToggleTraffic(active);
}

void GraphicsBenchAutoRun::SetTrafficAnchor(Transform* anchor) {
    [[clang::no_destroy]] static Ref<Transform> originalTrafficPlayer;  // while another thing stands in for it
    const auto traffic = Scenes::FindFirst<TrafficController>();
    if (!traffic) return;
    if (anchor) {
        if (!originalTrafficPlayer) originalTrafficPlayer = traffic->player;
        traffic->player = anchor;
    } else if (originalTrafficPlayer) {
        traffic->player = std::exchange(originalTrafficPlayer, nullptr);
    }
}
