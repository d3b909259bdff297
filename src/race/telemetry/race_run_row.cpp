/*
 * Turns the played race into one flat PlaytestRaceRow, read from the global race, car and
 * progression state and from the objects held in RaceRunSources. OfScene collects those sources
 * while the scene exists, and BuildRow then runs one filler after another over the same row. Some
 * fillers read columns that earlier ones have written, so they depend on their order. A column for
 * which a race has nothing to tell is mostly left at the default of the row.
 */
#include "race/telemetry/race_run_row.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/chapter.h"
#include "career/catalogue/race.h"
#include "career/progression/opponent_matchmaker.h"
#include "career/progression/progression_model.h"
#include "cars/catalogue/car_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/services/device.h"
#include "race/core/race_continue.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/game_mode_manager.h"
#include "race/objectives/delivery_objective.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

void FillRace(PlaytestRaceRow& row, const Ref<Race_SO_Base>& race) {
    // The race has to belong to a series, since three of the columns are read from it.
    const Ref<RaceCategoryListHolder_SO>& series = race->raceCategoryListHolder;
    row.Race = race->name;
    row.Chapter = ChapterNumberOf(series);
    row.Category = EnumName(series->raceCategory);
    row.CategoryClass = EnumName(series->carClass);
    // The row counts from one: a raceIndex of 0 becomes race 1, and a RacePlayCount of 2 becomes
    // attempt 3.
    row.RaceNumber = race->raceIndex + 1;
    row.Attempt = race->RacePlayCount + 1;
    row.Mode = EnumName(race->GameMode());
}

void FillCar(PlaytestRaceRow& row, const CarDatabase_SO& car) {
    const CarUpgradeLevels levels = car.carUpgradeVariablesHolder->FinalUpgradeLevels();
    row.Car = car.CarName();
    row.CarClass = EnumName(car.CarClass());
    row.VehiclePoint = car.carUpgradeVariablesHolder->GetVehiclePoint();
    row.AverageLevel = (levels.TopSpeed + levels.Acceleration + levels.Handling + levels.Brakes) / 4;
    row.Levels =
        Format("TS{0:0.#} AC{1:0.#} HA{2:0.#} BR{3:0.#}", levels.TopSpeed, levels.Acceleration, levels.Handling, levels.Brakes);
}

void FillModel(PlaytestRaceRow& row, const Ref<Race_SO_Base>& race) {
    ProgressionModel_SO& model = *ProgressionModel_SO::Instance();
    row.TimeSource = model.UsesModel(race->raceCategoryListHolder, ProgressionValue::TimeTarget) ? "Model" : "Authored";
    // The model's time depends on the strength of the car driven, so it is asked with the
    // VehiclePoint already in the row and not with the one the race expects.
    if (race->GameMode() == GameMode::TimeTrial) row.ModelTrackSeconds = model.TrackSeconds(race, row.VehiclePoint);
    if (const RaceEntry* entry = model.TryGetEntry(race)) {
        row.ModelDifficulty = entry->Difficulty;
        row.ModelVehiclePoint = entry->ExpectedVehiclePoint;
    }
}

void FillOpponent(PlaytestRaceRow& row, const RaceRunSources& sources) {
    const Ref<AICarHolder> opponent = MainOpponent();
    if (!opponent) return;
    row.OpponentCar = opponent->carDatabase->CarName();
    row.OpponentVehiclePoint = opponent->carDatabase->carUpgradeVariablesHolder->GetVehiclePoint();
    if (opponent->MatchPlan) row.OpponentDifficulty = opponent->MatchPlan->Difficulty;
    // The two lists run in parallel: the opponent's place in OpponentCars picks his live values
    // out of sources.opponents. If only one of them were sorted or filtered, the row would show
    // the time of another car.
    const auto& his = *sources.opponents[ActiveRaceVariablesHolder_SO::Instance()->OpponentCars.IndexOf(opponent)];
    // An opponent still on the road is given his calculated finish time. A value of zero or less
    // counts as no time and leaves the column alone.
    const float seconds = (his.isRaceOverForThisCar->Value ? his.raceFinishTime : his.calculatedRaceFinishTime)->Value;
    if (seconds > 0) row.OpponentSeconds = seconds;
}

void FillObjectives(PlaytestRaceRow& row, const Ref<Race_SO_Base>& race) {
    // Gives kNoNumber when the race has too few mastery tiers or when the tier asks for something
    // other than a time. Tier 0 stands for two stars and tier 1 for three.
    const auto tierSeconds = [&](int tier) {
        const auto time =
            tier < race->masteryTiers.Count() ? race->masteryTiers[tier].objective.As<TimeTrialObjective>() : nullptr;
        return time ? time->GetTargetFinishSeconds(race) : kNoNumber;
    };
    if (const auto time = race->GetObjectiveByType<TimeTrialObjective>()) row.TargetSeconds = time->TargetFinishSeconds();
    row.TwoStarSeconds = tierSeconds(0);
    row.ThreeStarSeconds = tierSeconds(1);
    if (const auto risk = race->GetObjectiveByType<RiskScoreObjective>()) {
        row.RiskScore = risk->currentScore;
        row.RiskTarget = risk->TargetScore();
    }
}

void FillResult(PlaytestRaceRow& row, const Race_SO_Base& race, const RaceRunSources& sources) {
    row.Seconds = sources.player->raceFinishTime->Value;
    row.Result = race.IsAllObjectivesSuccess() ? PlaytestRaceRow::Win : PlaytestRaceRow::Lose;
    // An ended clock comes before a failed objective, so a race with both is marked TimeEnded.
    // With neither, Dnf is left alone and a lost race is just a Lose.
    if (sources.clock->IsTimeEnded) row.Dnf = PlaytestRaceRow::TimeEnded;
    else if (std::ranges::any_of(race.Objectives(), [](const auto& it) { return it->IsTerminallyFailed; }))
        row.Dnf = PlaytestRaceRow::ObjectiveFailed;
}

// A damage cause wins over the clock: Crash in a race whose time has also ended is still "crash".
// Only None looks at dnf, and gives an empty text when time was not the reason.
std::string FailCauseOf(DeliveryDamageCause cause, std::string_view dnf) {
    switch (cause) {
        case DeliveryDamageCause::Crash: return "crash";
        case DeliveryDamageCause::Scrape: return "scrape";
        case DeliveryDamageCause::Cooling: return "cooling";
        case DeliveryDamageCause::None: break;
    }
    return dnf == PlaytestRaceRow::TimeEnded ? "time" : "";
}

void FillDelivery(PlaytestRaceRow& row, const DeliveryObjective& delivery) {
    row.CrashBudget = delivery.crashBudget;
    row.CrashCount = delivery.crashCount;
    row.CrashDamage = delivery.crashDamage;
    row.ScrapeSeconds = delivery.scrapeSeconds;
    row.ConditionMin = delivery.lowestCondition;
    row.ConditionEnd = delivery.currentCondition;
    row.FailCause = FailCauseOf(delivery.depletedBy, row.Dnf);
}

}  // namespace

Ref<AICarHolder> MainOpponent() {
    const ActiveRaceVariablesHolder_SO& variables = *ActiveRaceVariablesHolder_SO::Instance();
    const int index = OpponentMatchmaker::GetOpponentIndex(variables.PlayedRace);
    // An index outside the list, at either end, gives an empty Ref, on which FillOpponent leaves
    // its columns untouched.
    return index >= 0 && index < variables.OpponentCars.Count() ? variables.OpponentCars[index] : nullptr;
}

RaceRunSources RaceRunSources::OfScene() {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    // The values follow the order in which RaceRunSources declares its fields, so a change there
    // has to be made here too.
    return {scene.playerActiveCarDravikValuesHolder, scene.aiActiveCarDravikValuesHolderList, scene.gameModeManager->RaceContinue,
            scene.raceTimeManager};
}

PlaytestRaceRow BuildRow(std::string_view event, const RaceRunSources& sources) {
    const ActiveRaceVariablesHolder_SO& variables = *ActiveRaceVariablesHolder_SO::Instance();
    const Ref<Race_SO_Base>& race = variables.PlayedRace;

    PlaytestRaceRow row;
    row.Time = DateTime::Now();
    row.Version = Device::Get().ApplicationVersion();
    row.Platform = "Linux";
    row.Device = Device::Get().Model();
    row.Event = event;
    row.IsMultiplayer = variables.IsMultiPlayer;
    row.Control = EnumName(variables.carControlTypeVariable->carControlType);
    row.Traffic = variables.AppliedTrafficDensity ? EnumName(*variables.AppliedTrafficDensity) : "none";
    // This is the time so far. For a finished race FillResult later replaces it with the player's
    // finish time.
    row.Seconds = variables.raceTimeAsSeconds->Value;
    row.Position = sources.player->position->Value;
    row.ContinuesUsed = sources.continues->ContinuesUsed();

    // FillModel needs the VehiclePoint from FillCar, and FillDelivery the Dnf from FillResult, so
    // these pairs must keep their order.
    FillRace(row, race);
    FillCar(row, *variables.SelectedCarDatabase());
    FillModel(row, race);
    FillOpponent(row, sources);
    FillObjectives(row, race);
    // Other events get no result. It is also the one filler that reads the clock, so a row for an
    // abandoned run can still be built when the scene has gone.
    if (event == PlaytestRaceRow::Finished) FillResult(row, *race, sources);
    if (const auto delivery = race->GetObjectiveByType<DeliveryObjective>()) FillDelivery(row, *delivery);
    return row;
}
