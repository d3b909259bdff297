/*
 * Turns a run into analytics events, once at its start and once at its end. The start makes the
 * run's id the active one, refreshes the user properties and logs how the race was entered. The
 * end logs the result, the details and the technical data, with delivery and segments where the
 * run has them. Progress and the finished race follow only when the race's end has played out.
 * Much is read from the run's row, but reward, stars, fuel and chapter come from the live game, so
 * the moment of each call matters.
 */
#include "race/telemetry/race_run_reports.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/progression/progression_model.h"
#include "career/track.h"
#include "cars/catalogue/car_database.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/telemetry/race_run.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_manager.h"

namespace {

// Answers for the race that is active at the time of the call, not for one kept in the run.
const Ref<Race_SO_Base>& ReportedRace() { return ActiveRaceVariablesHolder_SO::Instance()->PlayedRace; }
const AllChaptersHolder& Chapters() { return *AllRaceListHolders_SO::Instance()->allChaptersHolder; }
// Null when the race's category is not a boss series, so test it before use.
Ref<ChapterBossRaceCategoryListHolder_SO> BossSeries() {
    return ReportedRace()->raceCategoryListHolder.As<ChapterBossRaceCategoryListHolder_SO>();
}

// Four categories have a label of their own, such as "Story" for Career; the rest go by the name
// of their enum value.
std::string CategoryLabel(RaceCategory category) {
    switch (category) {
        case RaceCategory::FastBuck: return "Fast Buck";
        case RaceCategory::Career: return "Story";
        case RaceCategory::ClickBait: return "Click Bait";
        case RaceCategory::SkillMoves: return "Skill Moves";
        default: return EnumName(category);
    }
}

// One report that fails does not keep back the others.
void LogSeparately(const std::function<void()>& report) {
    try {
        report();
    } catch (const std::exception& error) {
        LogError(Format("[RaceRunRecorder] {0}", error.what()));
    }
}

}  // namespace

// The index counts from 0, the number from 1.
int RaceRunReports::ActiveChapterNumber() { return Chapters().activeChapterIndex + 1; }
bool RaceRunReports::IsBossSeriesFinished() { return BossSeries() && BossSeries()->IsCategoryFinished(); }

// The order decides when several hold. Quitting and abandoning come before any result, and a win
// before a bust. A lost run that was busted and also ran out of time is "busted", and "lose" is
// what remains when no other cause is known.
std::string RaceRunReports::ResultOf(const PlaytestRaceRow& row, bool busted) {
    if (row.Event == PlaytestRaceRow::Quit) return "quit";
    if (row.Event == PlaytestRaceRow::Abandoned) return "abandon";
    if (row.Result == PlaytestRaceRow::Win) return "win";
    if (busted) return "busted";
    if (row.Dnf == PlaytestRaceRow::TimeEnded) return "time_up";
    return row.Dnf == PlaytestRaceRow::ObjectiveFailed ? "objective_failed" : "lose";
}

void RaceRunReports::SendStart(int sessionRace, double sceneReadyRealtime) const {
    const PlaytestRaceRow& row = run.Row;
    // Set before the event is logged; the recorder clears it when the race's scene ends.
    analytics.ActiveRaceId = run.Id;
    analytics.SetUserProperty("model_version", ProgressionModel_SO::Instance()->contentVersion);
    analytics.SetUserProperty("active_car", run.CarId);
    analytics.SetUserProperty("active_vp", RoundToInt(row.VehiclePoint));
    analytics.RefreshSettingsUserProperties();
    SetProgressUserProperties();

    // Tells how the player came to this race; without it the entry is sent as "other".
    const std::optional<AnalyticsManager::RaceEntry> entry = analytics.TakeRaceEntry();
    AnalyticsEvent event(AnalyticsSchema::RaceStart);
    event.Set("race_id", run.Id).Set("race", row.Race).Set("track", ActiveRaceVariablesHolder_SO::Instance()->trackSo->name);
    event.Set("attempt", row.Attempt).Set("car", run.CarId).Set("vp", Rounded(row.VehiclePoint, 1));
    event.Set("avg_level", Rounded(row.AverageLevel, 2)).Set("levels", row.Levels).Set("traffic", row.Traffic);
    event.Set("fuel", RoundToInt(LocalCurrencyManager_SO::Instance()->GetCurrencyValue(LocalCurrencyType::FUEL)));
    event.Set("session_race", sessionRace).Set("entry", entry ? entry->entry : "other");
    // A load time makes sense only if the scene became ready after the request. Asked for at 100 s
    // and ready at 104.5 s gives 4.5. If the race is asked for at 200 s and no newer scene has
    // become ready, the old 104.5 lies before the request and nothing is set. The same goes for
    // -1, the mark for no scene yet.
    if (entry && entry->requestedRealtime <= sceneReadyRealtime)
        event.Set("load_s", Rounded(sceneReadyRealtime - entry->requestedRealtime, 2));
    event.Set("model_d", Rounded(row.ModelDifficulty, 3)).Set("model_vp", Rounded(row.ModelVehiclePoint, 1));
    if (const Ref<AICarHolder> opponent = MainOpponent()) event.Set("opp_car", opponent->carDatabase->id);
    event.Set("opp_vp", Rounded(row.OpponentVehiclePoint, 1)).Set("opp_d", Rounded(row.OpponentDifficulty, 3));
    analytics.Log(event);
}

void RaceRunReports::SendResult(bool raceEndDone) const {
    const RaceRunTelemetry& telemetry = run.Telemetry;
    LogResult(raceEndDone);
    LogSeparately([&] { analytics.Log(telemetry.BuildDetail(run.Id, run.Damage)); });
    if (run.Row.IsDelivery()) LogSeparately([&] { LogDelivery(); });
    // The test has to come first, since the segments are used through a pointer that may be empty.
    if (telemetry.HasSegments()) LogSeparately([&] { analytics.Log(telemetry.Segments->BuildSegments(run.Id)); });
    LogSeparately([&] { analytics.Log(telemetry.BuildTech(run.Id, run.DeviceAtStart, run.DeviceAtEnd)); });

    analytics.SetUserProperty("total_races", GlobalVariablesHolder_SO::Instance()->PlayedRaceCount);
    analytics.SetUserProperty("total_stars", GlobalVariablesHolder_SO::Instance()->TotalStars);
    // Sent again because the race may have moved the player on since the start.
    SetProgressUserProperties();
    // Before the race's end has played out, pay, stars and progress are not reported, so a run
    // that was quit or abandoned stops here.
    if (!raceEndDone) return;
    LogSeparately([&] { LogProgress(); });
    LogFinished();
}

void RaceRunReports::LogResult(bool raceEndDone) const {
    const ActiveRaceVariablesHolder_SO& variables = *ActiveRaceVariablesHolder_SO::Instance();
    const PlaytestRaceRow& row = run.Row;
    AnalyticsEvent event(AnalyticsSchema::RaceResult);
    event.Set("race_id", run.Id).Set("race", row.Race).Set("result", ResultOf(row, run.Busted));
    event.Set("time_s", Rounded(row.Seconds, 3)).Set("position", row.Position);
    event.Set("car", run.CarId).Set("vp", Rounded(row.VehiclePoint, 1));
    event.Set("model_d", Rounded(row.ModelDifficulty, 3)).Set("model_ai_s", Rounded(row.ModelTrackSeconds, 3));
    event.Set("target_s", Rounded(row.TargetSeconds, 3));
    event.Set("star2_s", Rounded(row.TwoStarSeconds, 3)).Set("star3_s", Rounded(row.ThreeStarSeconds, 3));
    event.Set("risk_score", Rounded(row.RiskScore, 0)).Set("risk_target", Rounded(row.RiskTarget, 0));
    event.Set("opp_vp", Rounded(row.OpponentVehiclePoint, 1)).Set("opp_d", Rounded(row.OpponentDifficulty, 3));
    event.Set("opp_time_s", Rounded(row.OpponentSeconds, 3));
    // Positive when the player was faster: 65.2 s for the opponent against 62 s gives 3.2. A run
    // without a clean finish has no time to compare.
    if (row.IsCleanFinish()) event.Set("opp_gap_s", Rounded(row.OpponentSeconds - row.Seconds, 3));
    event.Set("traffic", row.Traffic);
    // The reward is the live one of the active race, so it is left out unless the end has played
    // out.
    if (raceEndDone) event.Set("cash", Rounded(variables.RaceTotalReward, 0));
    // Above 1 is slower than the model: 63 s against 60 s gives 1.05.
    event.Set("time_ratio", Rounded(RatioOrNone(row.Seconds, row.ModelTrackSeconds), 4));
    // 0 stands for no attempt number and is left out.
    if (row.Attempt > 0) event.Set("attempt", row.Attempt);
    // The first number counts the stars of this run, the second the bits of the mask that also
    // holds earlier ones. A mask of 5, which is 101 in binary, gives 2.
    if (raceEndDone && variables.StarMode != RaceStarMode::None) {
        event.Set("stars", variables.MasteryRunResult.StarCountThisRun());
        event.Set("best_stars", MasteryStars::CountBits(variables.MasteryRunResult.TotalMaskAfterRun()));
    }
    analytics.Log(event);
}

// Meant for runs with a crash budget, which SendResult tests before it calls this.
void RaceRunReports::LogDelivery() const {
    const PlaytestRaceRow& row = run.Row;
    AnalyticsEvent event(AnalyticsSchema::RaceDelivery);
    event.Set("race_id", run.Id).Set("crash_budget", Rounded(row.CrashBudget, 2));
    event.Set("crash_count", row.CrashCount).Set("crash_damage", Rounded(row.CrashDamage, 2));
    event.Set("scrape_s", Rounded(row.ScrapeSeconds, 2));
    event.Set("condition_min", Rounded(row.ConditionMin, 3)).Set("condition_end", Rounded(row.ConditionEnd, 3));
    event.Set("fail_cause", row.FailCause).Set("continue_used", row.ContinuesUsed);
    analytics.Log(event);
}

void RaceRunReports::SetProgressUserProperties() const {
    const int cursor = Chapters().GetShownChapterHolder()->chapterRaceCategoryList->GetProgressCursorIndex();
    analytics.SetUserProperty("chapter", ActiveChapterNumber());
    // Both parts count from 1: chapter index 2 and cursor 4 give "3-5".
    analytics.SetUserProperty("story_pos", Format("{0}-{1}", ActiveChapterNumber(), cursor + 1));
}

void RaceRunReports::LogProgress() const {
    // Compared with what was noted at the start, so the series is reported by the race that
    // finished it and not by later replays.
    if (!run.BossFinishedBefore && IsBossSeriesFinished())
        analytics.LogProgress("boss", BossSeries()->id, ChapterNumberOf(BossSeries()));
    // In the same chapter there is nothing more to tell. Going from 2 to 3 logs the end of 2 and
    // then the start of 3.
    if (ActiveChapterNumber() == run.ChapterBefore) return;
    analytics.LogProgress("chapter_end", std::to_string(run.ChapterBefore), run.ChapterBefore);
    analytics.LogProgress("chapter_start", std::to_string(ActiveChapterNumber()), ActiveChapterNumber());
}

void RaceRunReports::LogFinished() const {
    const Ref<Race_SO_Base>& race = ReportedRace();
    const Ref<Race_SO_Career> story = race.As<Race_SO_Career>();
    // A mini boss is a story race of a boss series that has a boss car but is not the team
    // leader's race. The tests run from left to right, so series and story are known to exist
    // before they are used.
    const bool isMiniBoss = BossSeries() && story && story->bossCarSo && !BossSeries()->chapterHolderSo->IsTeamLeaderRace(race);
    const RaceCategory category = race->raceCategoryListHolder->raceCategory;
    // Found by the same rules as in the result event, so both reports agree on how the race ended,
    // and the win flags below follow from it.
    const std::string result = ResultOf(run.Row, run.Busted);
    analytics.LogRaceFinished({.Category = CategoryLabel(category),
                               .Mode = race->GameMode(),
                               .Won = result == "win",
                               .Result = result,
                               .IsMiniBossWin = result == "win" && isMiniBoss,
                               .PlayedRaceCount = GlobalVariablesHolder_SO::Instance()->PlayedRaceCount,
                               .IsStoryRace = category == RaceCategory::Career});
}
