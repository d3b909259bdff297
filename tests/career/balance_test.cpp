// Real runs beside what the models expect of them. They take minutes, so they run only when asked for:
//
//     --gtest_also_run_disabled_tests --gtest_filter='*Balance*'
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "content/catalogue/all_race_list_holders.h"
#include "content/catalogue/race.h"
#include "content/progression/progression_model.h"
#include "content/track.h"
#include "race/core/active_race_variables_holder.h"
#include "race/objectives/delivery_objective.h"
#include "scripted_driver/scripted_driver.h"
#include "support/progress_test.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

struct BalanceTest : ProgressTest {
    void TearDown() override {
        ScriptedDriver::TakeWheel(false);
        ProgressTest::TearDown();
    }

    // Prints a line, and tells whether it was won.
    bool Drive(const Ref<Race_SO_Base>& race, const std::string& car, float level, bool traffic = true) {
        ScriptedDriver::TakeWheel(true);
        Start(Format("{0}/{1}", race->raceCategoryListHolder->id, race->raceIndex + 1), {car, level, traffic});
        RunUntilResults(200);
        const float points = Variables().SelectedCarDatabase()->carUpgradeVariablesHolder->GetVehiclePoint();
        std::string line = Format("{0,-14} {1,-18} {2,-16} {3,-10} {4:0} VP  {5:0.0} s, model {6:0.0} s ", race->name, race->GameMode(),
                                  race->Track()->name, race->ResolveTrafficDensity(), points, PlayerVariables().raceFinishTime->Value,
                                  ProgressionModel_SO::Instance()->TrackSeconds(race, points));
        for (const auto& objective : race->Objectives()) line += " | " + Outcome(objective);
        std::printf("%s  %s\n", line.c_str(), race->IsAllObjectivesSuccess() ? "WON" : "lost");
        return race->IsAllObjectivesSuccess();
    }

    static std::string Outcome(const Ref<ObjectiveBase>& objective) {
        if (const auto time = objective.As<TimeTrialObjective>()) return Format("limit {0} s", time->TargetFinishSeconds());
        if (const auto risk = objective.As<RiskScoreObjective>()) return Format("{0:0} of {1} points", risk->currentScore, risk->TargetScore());
        if (const auto traps = objective.As<SpeedTrapObjective>())
            return Format("{0:0} of {1} km/h", traps->CurrentAverageKmh(), traps->TargetAverageSpeedKmh());
        if (const auto delivery = objective.As<DeliveryObjective>()) return Format("condition {0:0.00}", delivery->currentCondition);
        return objective.As<EscapeFromPoliceObjective>() ? "escape" : Format("place {0}", PlayerVariables().position->Value);
    }

    static std::string ReferenceCar(int chapter) { return ProgressionModel_SO::Instance()->chapters[chapter].ReferenceCar->id; }
};

struct ChapterBalanceTest : BalanceTest, testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(, ChapterBalanceTest, testing::Range(0, 5));

TEST_P(ChapterBalanceTest, DISABLED_TheExpectedCarWinsMostRaces) {
    const auto& chapter = AllRaceListHolders_SO::Instance()->allChaptersHolder->chapterHolderSos[GetParam()];
    int driven = 0, won = 0;
    for (const auto& series : chapter->GetAllRaceCategoryListHolders())
        for (const auto& race : series->raceSOList) {
            if (race->GameMode() == GameMode::FreeRide || series->raceCategory == RaceCategory::Sponsored_Race) continue;
            ++driven;
            won += Drive(race, ReferenceCar(GetParam()), std::round(4 * ProgressionModel_SO::Progress(race->raceIndex, series->RaceCount())));
        }
    EXPECT_GT(won, driven * 2 / 3);
}

TEST_F(BalanceTest, DISABLED_TheTimeModelKnowsTheEmptyRoad) {
    for (int chapter = 0; chapter < 5; ++chapter)
        for (const int index : {0, 2})
            for (const float level : {0.f, 5.f}) {
                const auto race = Series(Format("ch{0}_trials", chapter + 1))->raceSOList[index];
                const TrafficDensity authored = std::exchange(race->trafficDensity, TrafficDensity::Low);
                Drive(race, ReferenceCar(chapter), level, false);
                const float points = Car(ReferenceCar(chapter))->carUpgradeVariablesHolder->GetVehiclePoint();
                EXPECT_NEAR(PlayerVariables().raceFinishTime->Value / ProgressionModel_SO::Instance()->TrackSeconds(race, points), 1, 0.05);
                race->trafficDensity = authored;
            }
}

}  // namespace
