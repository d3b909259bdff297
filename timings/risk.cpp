// Whether the targets of the risk races part the daring from the careful: the scripted driver drives each of them in both
// tempers, in the car that a player is expected to have by then. RACE=ch2 keeps to a chapter, SEEDS=3 drives each so often.
#include "../tests/support/bare_race.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "engine/math/random.h"
#include "measure.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/scoring/in_race_bonus_manager.h"
#include "race_trial.h"
#include "scripted_driver/scripted_driver.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

using Temper = ScriptedDriver::Temper;

List<Ref<Race_SO_Base>> RiskRaces() {
    List<Ref<Race_SO_Base>> races;
    for (const Ref<RaceCategoryListHolder_SO>& series : AllRaceListHolders_SO::Instance()->GetAllCategories())
        for (const Ref<Race_SO_Base>& race : series->raceSOList)
            if (race->GameMode() == GameMode::RiskScore && series->id.starts_with(Option("RACE", ""))) races.push_back(race);
    return races;
}

// The bonuses are told without their multipliers.
std::string RiskOutcome(const Race_SO_Base& race) {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    const auto risk = race.GetObjectiveByType<RiskScoreObjective>();
    std::string text =
        Format("{0} {1,5:0} of {2,5:0} points in {3,3:0} of {4:0} s:", race.IsAllObjectivesSuccess() ? "won " : "lost",
               risk->currentScore, risk->TargetScore(), scene.playerActiveCarDravikValuesHolder->raceFinishTime->Value,
               race.GetObjectiveByType<TimeTrialObjective>()->TargetFinishSeconds());
    for (const auto& bonus : scene.inRaceBonusManager->GetAvailableBonuses())
        if (bonus->FeedsRiskScore) text += Format(" {0} {1}", bonus->BonusType(), bonus->TotalPoints);
    return text;
}

bool WinsRiskRace(const Ref<Race_SO_Base>& race, int seed, Temper temper) {
    constexpr double kLongestRace = 300;  // s
    ChooseAsAuthored(race);
    Random::Seed(seed);
    BareRace::Load(true, false);
    bool isJudged = false;
    Subscriptions listening{nullptr};
    listening.Add(RaceHub::OnRaceResultSet, [&] { isJudged = true; });
    ScriptedDriver::TakeWheel(true, temper);
    BareRace::RunUntil([&] { return isJudged; }, kLongestRace);
    ScriptedDriver::TakeWheel(false);
    listening.Clear();

    const std::string name = Format("{0}/{1}", race->raceCategoryListHolder->id, race->raceIndex + 1);
    std::puts(
        Format("{0,-12} seed {1} {2} {3}", name, seed, temper == Temper::Careful ? "careful" : "daring ", RiskOutcome(*race))
            .c_str());
    std::fflush(stdout);
    BareRace::Leave();
    return race->IsAllObjectivesSuccess();
}

}  // namespace

MEASURE("risk") {
    StartGameOnce();
    int driven = 0, daring = 0, careful = 0;
    for (const Ref<Race_SO_Base>& race : RiskRaces())
        for (int seed = 1; seed <= std::stoi(Option("SEEDS", "1")); ++seed) {
            ++driven;
            daring += WinsRiskRace(race, seed, Temper::AsTheRaceAsks);
            careful += WinsRiskRace(race, seed, Temper::Careful);
        }
    return {double(daring), Format("of {0} risk races are won by seeking near misses, {1} by keeping clear", driven, careful)};
}
