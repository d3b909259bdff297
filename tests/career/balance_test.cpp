// Real runs beside what the models expect of them. They take minutes, so they run only when asked for:
//
//     --gtest_also_run_disabled_tests --gtest_filter='*Balance*'
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/progression/progression_model.h"
#include "career/progression/track_time_model.h"
#include "career/track.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "race/objectives/delivery_objective.h"
#include "race/track/track_lists.h"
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
    bool Drive(const Ref<Race_SO_Base>& race, const std::string& car, float level) {
        ScriptedDriver::TakeWheel(true);
        Start(Format("{0}/{1}", race->raceCategoryListHolder->id, race->raceIndex + 1), {car, level});
        RunUntilResults(200);
        const float points = Variables().SelectedCarDatabase()->carUpgradeVariablesHolder->GetVehiclePoint();
        std::string line =
            Format("{0,-14} {1,-18} {2,-16} {3,-10} {4:0} VP  {5:0.0} s, model {6:0.0} s ", race->name, race->GameMode(),
                   race->Track()->name, race->ResolveTrafficDensity(), points, PlayerVariables().raceFinishTime->Value,
                   ProgressionModel_SO::Instance()->TrackSeconds(race, points));
        for (const auto& objective : race->Objectives()) line += " | " + Outcome(objective);
        std::printf("%s  %s\n", line.c_str(), race->IsAllObjectivesSuccess() ? "WON" : "lost");
        std::fflush(stdout);
        return race->IsAllObjectivesSuccess();
    }

    static std::string Outcome(const Ref<ObjectiveBase>& objective) {
        if (const auto time = objective.As<TimeTrialObjective>()) return Format("limit {0} s", time->TargetFinishSeconds());
        if (const auto risk = objective.As<RiskScoreObjective>())
            return Format("{0:0} of {1} points", risk->currentScore, risk->TargetScore());
        if (const auto traps = objective.As<SpeedTrapObjective>())
            return Format("{0:0} of {1} km/h", traps->CurrentAverageKmh(), traps->TargetAverageSpeedKmh());
        if (const auto delivery = objective.As<DeliveryObjective>())
            return Format("condition {0:0.00}", delivery->currentCondition);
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
            won += Drive(race, ReferenceCar(GetParam()),
                         std::round(4 * ProgressionModel_SO::Progress(race->raceIndex, series->RaceCount())));
        }
    EXPECT_GT(won, driven * 2 / 3);
}

struct TimedRun {
    Ref<Track_SO> track;
    float points;
    TrafficDensity density;
    float seconds;
};

// The root of the mean square of what the model is off by, as a share.
float ErrorOf(const Ref<TrackTimeModel_SO>& numbers, const List<TimedRun>& runs) {
    const auto model = Clone(numbers);  // without the shapes that it has kept
    float sum = 0;
    for (const TimedRun& run : runs) sum += std::pow(model->AiSeconds(run.track, run.points, run.density) / run.seconds - 1, 2.f);
    return std::sqrt(sum / static_cast<float>(runs.size()));
}

// Moves one number after the other for as long as that helps, in ever smaller steps.
void Fit(const Ref<TrackTimeModel_SO>& model, const List<float*>& numbers, const List<TimedRun>& runs) {
    float least = ErrorOf(model, runs);
    for (float step = 0.2f; step > 0.005f; step *= 0.8f)
        for (float* number : numbers)
            for (const float factor : {1 + step, 1 / (1 + step)}) {
                const float before = std::exchange(*number, *number * factor), error = ErrorOf(model, runs);
                if (error < least) least = error;
                else *number = before;
            }
}

// Also prints the numbers that would fit best, for "Track Time Model".
TEST_F(BalanceTest, DISABLED_TheTimeModelKnowsTheRoads) {
    const auto race = Series("ch1_trials")->raceSOList[0].As<Race_SO>();
    const std::array densities{TrafficDensity::Low, TrafficDensity::LowMedium, TrafficDensity::Medium,
                               TrafficDensity::MediumHigh};
    const auto authored = std::pair(race->track, race->trafficDensity);
    TimeTrialObjective::TargetOverrides[race] = 190;
    List<TimedRun> runs;
    for (const auto& track : AllTracks_SO::Instance()->trackSos)
        for (const TrafficDensity density : densities) {
            if (track->name.ends_with("Long0") || track->name.ends_with("Short1")) continue;  // half of them tell as much
            const std::string car = ReferenceCar(runs.Count() % 5);
            std::tie(race->track, race->trafficDensity) = std::pair(track, density);
            if (!Drive(race, car, static_cast<float>(runs.Count() % 3 * 2))) continue;
            runs.push_back({track, Car(car)->carUpgradeVariablesHolder->GetVehiclePoint(), density,
                            PlayerVariables().raceFinishTime->Value});
        }
    TimeTrialObjective::TargetOverrides.clear();
    std::tie(race->track, race->trafficDensity) = authored;

    const auto model = Clone(ProgressionModel_SO::Instance()->trackTime);
    EXPECT_LT(ErrorOf(model, runs), 0.07f);
    List<float*> numbers{&model->grip, &model->trafficK, &model->trafficSpeed, &model->trafficExponent};
    for (DensityFactor& factor : model->densityFactors) numbers.push_back(&factor.Multiplier);
    Fit(model, numbers, runs);
    std::printf("off by %.3f: %s\n", ErrorOf(model, runs), ToJson(*model, Dialect::Content).c_str());
}

}  // namespace
