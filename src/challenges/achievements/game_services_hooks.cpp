// Counts what the player does over his whole career, and turns it into achievements and scores.
#include "app/save/save_manager.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/chapter.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "challenges/achievements/game_services.h"
#include "challenges/achievements/game_services_progress.h"
#include "challenges/game/event_bridge.h"
#include "engine/app/loop.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"

namespace GameServicesHooks {
namespace {

using Achievements = GameServices::Achievements;
using Leaderboards = GameServices::Leaderboards;

// Each mode has a bit of its own, at the place of its enum value: a mode of value 3 gives 8. Free
// ride gives 0, so adding it to a mask changes nothing. The masks are saved, so the enum values
// must keep their meaning.
constexpr int ModeBit(GameMode mode) { return mode == GameMode::FreeRide ? 0 : 1 << static_cast<int>(mode); }
// Eight bits are set, as many as jack_of_all_trades has steps. Bit 7 is left out: a win there is
// kept in the saved mask but not counted.
constexpr unsigned ModesForJackOfAllTrades = 0b1'0111'1111;

[[clang::no_destroy]] Ref<GameServicesProgress_SO> progress;  // none: achievements and leaderboards are off

// The game goes on whatever becomes of an achievement.
void Guarded(const std::function<void()>& action) {
    try {
        // The action is skipped when no progress was loaded, which is why the code run through
        // here uses progress without a check.
        if (progress) action();
    } catch (const std::exception& error) {
        LogError(error.what());
    }
}

void UnlockIf(bool earned, std::string_view key) {
    if (earned) Achievements::Unlock(key);
}

// The value is converted to the counter's own type first, so a wider rounding result can be
// compared with a narrower counter.
void Raise(auto& best, auto value) { best = std::max<std::remove_reference_t<decltype(best)>>(best, value); }

// The cursor can stand past the last race, so it is held at the count: 12 with 10 races gives 10.
// The loops below rely on this to stay within the race list.
int DoneCount(const RaceCategoryListHolder_SO& series) { return std::min(series.GetProgressCursorIndex(), series.RaceCount()); }

// All lines must be at MaxOut. One whose last upgrade is still being fitted is InProgress, so the
// car does not count yet.
bool IsFullyUpgraded(const Ref<CarDatabase_SO>& car) {
    return car && car->carUpgradeVariablesHolder && std::ranges::all_of(EnumValues<CarUpgradeType>(), [&](CarUpgradeType type) {
               return car->carUpgradeVariablesHolder->GetUpgradeVariableByType(type)->GetCarUpgradeState() ==
                      CarUpgradeState::MaxOut;
           });
}

// Cash from these sources is kept out of the career earnings, and so out of their leaderboard.
bool IsNotEarnedInGame(const AnalyticItemSource& source) {
    using enum AnalyticItemSourceCategory;
    const AnalyticItemSourceCategory category = source.AnalyticItemSourceCategory;
    return category == editor || category == store_item || category == offer;
}

// --- reports ---

void ReportCounters() {
    // Reports totals, not what was added since last time. It can be repeated freely, because
    // GameServices passes over values that are no better than those it has.
    const GameServicesCounters& counted = *progress;
    UnlockIf(counted.RaceWins >= 1, "first_win");
    UnlockIf(counted.MaxNearMissInRace >= 25, "close_call");
    UnlockIf(counted.MaxTopSpeedKmh >= 300, "redline");
    UnlockIf(counted.MaxComboMultiplier >= 5, "on_fire");
    Achievements::SetProgress("thread_the_needle", counted.NearMissTotal);
    Achievements::SetProgress("slipstreamer", counted.DraftSeconds);
    Achievements::SetProgress("spotless", counted.CleanRaceBonuses);
    Achievements::SetProgress("trading_paint", counted.TradingPaintTotal);
    Achievements::SetProgress("cant_catch_me", counted.PoliceEscapes);
    Achievements::SetProgress("handle_with_care", counted.UndamagedDeliveries);
    Achievements::SetProgress("smile_for_the_camera", counted.PerfectSpeedTraps);
    Achievements::SetProgress("hard_shoulder", counted.HardShoulderEscapes);
    // Counts the different modes won, so a second win in the same mode adds nothing.
    Achievements::SetProgress("jack_of_all_trades",
                              std::popcount(static_cast<unsigned>(counted.WonModesMask) & ModesForJackOfAllTrades));
    // Rounded down first, so 1999.9 is reported as 1999 and the score never runs ahead of the
    // earnings.
    Leaderboards::Submit("career_earnings", std::llround(std::floor(counted.CareerEarnings)));
    Leaderboards::Submit("race_wins", counted.RaceWins);
    Leaderboards::Submit("near_miss_kings", counted.NearMissTotal);
    Leaderboards::Submit("distance_driven", std::llround(std::floor(counted.DrivenKm)));
    Leaderboards::Submit("police_escapes", counted.PoliceEscapes);
    Leaderboards::Submit("risk_score_record", counted.BestRiskScore);
    Leaderboards::Submit("near_miss_record", counted.BestNearMissInFinishedRace);
}

void ReportProgression(const AllRaceListHolders_SO& catalogue) {
    const AllChaptersHolder& chapters = *catalogue.allChaptersHolder;
    // The index of the active chapter is also the number of chapters before it: index 2 means two
    // closed. The clamp covers an index below zero or past the last chapter.
    const int closed = Clamp(chapters.activeChapterIndex, 0, chapters.chapterHolderSos.Count());
    UnlockIf(closed > 0, "chapter_closed");
    Achievements::SetProgress("street_legend", closed);

    // Counted afresh from the races behind each chapter's cursor, so nothing has to be saved for
    // it. A race that is not a career race, or has no boss driver, adds nothing.
    int bosses = 0;
    for (const Ref<ChapterHolder_SO>& chapter : chapters.chapterHolderSos)
        for (int i = 0; i < DoneCount(*chapter->chapterRaceCategoryList); ++i)
            if (const auto race = chapter->chapterRaceCategoryList->raceSOList[static_cast<size_t>(i)].As<Race_SO_Career>())
                bosses += static_cast<bool>(race->bossDriverSo);
    UnlockIf(bosses > 0, "boss_down");
    Achievements::SetProgress("boss_hunter", bosses);

    int stars = 0;
    for (const Ref<RaceCategoryListHolder_SO>& series : catalogue.Items()) stars += series->EarnedStarCount();
    // The two totals can differ, and the larger one is reported.
    Achievements::SetProgress("star_collector", std::max(stars, GlobalVariablesHolder_SO::Instance()->TotalStars));
}

void ReportCars() {
    const List<Ref<CarDatabase_SO>> owned = AllCarsDatabase_SO::Instance()->GetUnlockedCars();
    Achievements::SetProgress("collector", owned.Count());
    UnlockIf(std::ranges::any_of(owned, [](const Ref<CarDatabase_SO>& car) { return car->CarClass() == CarClass::S; }),
             "class_s");
}

// --- counting ---

// What the player had won before there were counters.
void MergeRaceSave(const AllRaceListHolders_SO& catalogue) {
    // Starts from the saved mask and only adds bits, so modes won outside these lists are not
    // lost.
    int wins = 0, modes = progress->WonModesMask;
    for (const Ref<RaceCategoryListHolder_SO>& series : catalogue.GetAllCategories()) {
        if (!series) continue;
        // A series without progress has no races that count as done by their place; there a race
        // needs its first star. In one with progress either will do: with the cursor at 3, races 0
        // to 2 count, and later ones if they have the star.
        const int done = series->isProgressable ? DoneCount(*series) : 0;
        if (series->isProgressable) wins += series->activeRaceIndex;
        for (int i = 0; i < series->RaceCount(); ++i)
            if (const auto& race = series->raceSOList[static_cast<size_t>(i)]; race && (i < done || race->HasStar(0)))
                modes |= ModeBit(race->GameMode());
    }
    // Compared before the counters are changed, since afterwards there would be no difference left
    // to see. Without a difference no save is asked for.
    if (wins > progress->RaceWins || modes != progress->WonModesMask) progress->MarkDirty();
    // Takes the larger number instead of adding, because this runs at every start: 12 wins in the
    // save and 15 counted stay 15.
    Raise(progress->RaceWins, wins);
    progress->WonModesMask = modes;
}

// Goes from what any race counts for to what only a win does. Totals and bests within a race
// include abandoned races, the two record scores do not, and what follows the return is for wins
// alone. A new counter has to go on the right side of these checks.
void Count(const RaceFinishedChallengeEvent& race, GameMode mode) {
    GameServicesCounters& counted = *progress;
    const RaceChallengeStats& stats = race.Stats;
    counted.NearMissTotal += stats.NearMissCount;
    counted.DraftSeconds += stats.DraftSeconds;
    counted.CleanRaceBonuses += stats.CleanRaceCount;
    counted.TradingPaintTotal += stats.TradingPaintCount;
    counted.DrivenKm += stats.DrivenKm;
    Raise(counted.MaxNearMissInRace, stats.NearMissCount);
    Raise(counted.MaxTopSpeedKmh, stats.TopSpeedKmh);
    Raise(counted.MaxComboMultiplier, stats.PeakComboMultiplier);
    if (!race.Abandoned()) {
        Raise(counted.BestNearMissInFinishedRace, stats.NearMissCount);
        // The risk score is a record only in its own mode, rounded to the nearest whole number.
        if (mode == GameMode::RiskScore) Raise(counted.BestRiskScore, std::llrint(stats.RiskScore));
    }
    counted.PerfectSpeedTraps += stats.AllSpeedTrapTargetsHit;
    counted.HardShoulderEscapes += stats.EmergencyLanePoliceTriggered && stats.ReachedFinish && !stats.Busted;
    if (!race.Won()) return;
    ++counted.RaceWins;
    counted.WonModesMask |= ModeBit(mode);
    // The comparison adds 1 for a won escape and 0 for any other mode.
    counted.PoliceEscapes += mode == GameMode::EscapeFromPolice;
    counted.UndamagedDeliveries += stats.DeliveryUndamaged;
}

// --- what they hear ---

void OnSaveLoaded() {
    // The cast gives null for an object of another type as well as for none, and null turns
    // everything here off.
    progress = SaveManager::Instance()->gameServicesProgress.As<GameServicesProgress_SO>();
    if (!progress)
        LogError(
            "[GameServices] SaveManager_SO › gameServicesProgress is missing or not a GameServicesProgress_SO: achievements and "
            "leaderboards are off.");
}

// Has no guard of its own and uses progress unchecked, so it must be called through Guarded. The
// flush comes last, so that it carries what was just reported.
void ReportCareerAndFlush() {
    ReportProgression(*AllRaceListHolders_SO::Instance());
    ReportCars();
    progress->SaveIfDirty();
    GameServices::Flush();
}

// The old save is merged first, so that earlier wins are in the first report. The cars are checked
// for full upgrades here because OnCarUpgraded hears only of new upgrades.
void OnAllGameSystemsAreReady() {
    Guarded([] {
        MergeRaceSave(*AllRaceListHolders_SO::Instance());
        ReportCounters();
        UnlockIf(std::ranges::any_of(AllCarsDatabase_SO::Instance()->GetUnlockedCars(), IsFullyUpgraded), "maxed_out");
        ReportCareerAndFlush();
    });
}

// The counts are saved before they are reported, so an error while reporting cannot cost the
// player the race.
void OnRaceReported(const RaceFinishedChallengeEvent& finished, const Race_SO_Base& race) {
    Guarded([&] {
        Count(finished, race.GameMode());
        progress->MarkDirty();
        progress->SaveIfDirty();
        ReportCounters();
        if (finished.Abandoned()) GameServices::Flush();  // else when the game-over sequence has finished
    });
}

void OnUnlockCar(Ref<CarDatabase_SO>) {
    Guarded([] {
        ReportCars();
        GameServices::Flush();
    });
}

void OnCarUpgraded(Ref<CarDatabase_SO> car, CarUpgradeType) {
    Guarded([&] {
        if (!IsFullyUpgraded(car)) return;
        Achievements::Unlock("maxed_out");
        GameServices::Flush();
    });
}

void OnCurrencyEarn(LocalCurrencyType type, double amount, AnalyticItemSource source) {
    // Stands outside Guarded, so it checks progress itself. The test on the amount turns away
    // zero, negative values and NaN, so the earnings never shrink.
    if (!progress || !(amount > 0) || type != LocalCurrencyType::CASH || IsNotEarnedInGame(source)) return;
    progress->CareerEarnings += amount;
    // Only marked here; the file is written by the next SaveIfDirty, after a race or on leaving,
    // and the score waits for a flush in the same way.
    progress->MarkDirty();
    Leaderboards::Submit("career_earnings", std::llround(std::floor(progress->CareerEarnings)));
}

void OnLeaving() {
    // The flush stands outside the guard, so it is still tried when saving fails.
    Guarded([] { progress->SaveIfDirty(); });
    GameServices::Flush();
}

// Must run just once: a second round would add each handler again, and every race and payment
// would be counted twice.
void Subscribe() {
    CommonHub::OnSaveLoaded += OnSaveLoaded;
    CommonHub::OnAllGameSystemsAreReady += OnAllGameSystemsAreReady;
    CommonHub::OnCurrencyEarn += OnCurrencyEarn;
    ChallengeEventBridge::RaceReported += OnRaceReported;
    RaceHub::OnGameOverSequenceFinished += [] { Guarded(ReportCareerAndFlush); };
    CarHub::OnUnlockCar += OnUnlockCar;
    CarHub::OnCarUpgraded += OnCarUpgraded;
    Loop::OnQuit += OnLeaving;  // a window is mostly closed while it has the focus
    Loop::OnFocus += [](bool focused) {
        if (!focused) OnLeaving();
    };
}

// The handlers have to be in place before OnSaveLoaded is raised. If it were missed, progress
// would stay null and nothing would be counted.
const AtStart subscribe(StartMoment::BeforeFirstScene, Subscribe);

}  // namespace
}  // namespace GameServicesHooks
