#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "career/constants/race_constants.h"
#include "career/progression/ai_setter.h"
#include "career/progression/calculate_difficulty.h"
#include "career/track.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/currency/reward.h"
#include "foundation/events/car_system.h"
#include "race/objectives/delivery_objective.h"
#include "support/progress_test.h"

namespace {

struct WholeCareerTest : ProgressTest {
    // Of all cars at all whole levels. Each is a copy.
    static std::array<Ref<CarDatabase_SO>, 2> WeakestAndStrongestFor(const Race_SO_Base& race) {
        auto demands = race.requirements;
        std::erase_if(demands.requirementList, [](auto& demand) { return !!demand.template As<CarCustomizationRequirement>(); });
        std::map<float, std::pair<std::string, float>> byPoints;
        for (const auto& car : AllCarsDatabase_SO::Instance()->InGameItems())
            for (float level : {5, 4, 3, 2, 1, 0})
                if (demands.isRequirementMeets(Car(car->id, level)))
                    byPoints[car->carUpgradeVariablesHolder->GetVehiclePoint()] = {car->id, level};
        if (byPoints.empty()) throw std::logic_error("no car may enter");
        const auto copy = [](const auto& entry) { return Car(entry.second.first, entry.second.second)->CloneForRace(); };
        return {copy(*byPoints.begin()), copy(*byPoints.rbegin())};
    }

    static void ExpectRivals(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) {
        const auto& series = race->raceCategoryListHolder;
        const auto setter = New<AISetterManager>(series, RaceConstants_SO::Instance()->GetCategoryDifficulty(series));
        setter->SetSelectedCar(car);
        setter->SetAIs(race);
        EXPECT_EQ(setter->PreparedOpponents.Count(), race->aICarHolderList.Count());
        std::set<std::string> names{""};
        for (const auto& rival : setter->PreparedOpponents) {
            const bool isPolice = race->GameMode() == GameMode::EscapeFromPolice;
            const std::string name = rival->driver->DriverName();
            EXPECT_TRUE(isPolice ? !name.empty() : names.insert(name).second) << "twice, or nameless: " << name;
            const auto& plan = rival->MatchPlan;
            if (plan)
                EXPECT_NEAR(plan->VehiclePoint / plan->TargetVehiclePoint, 1, 0.18)
                    << plan->Car->id;  // no car is below the weakest
        }
    }

    static void ExpectTargets(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) {
        using testing::AllOf, testing::Gt, testing::Lt;
        auto objectives = race->Objectives();
        for (const MasteryTier& tier : race->masteryTiers) objectives.push_back(tier.objective);
        for (const auto& objective : objectives) {
            objective->InitBeforeRace(race->raceCategoryListHolder, race, car, race->Track());
            EXPECT_NE(objective->GetLocalizedUIText(race), "");
            if (const auto time = objective.As<TimeTrialObjective>())
                EXPECT_THAT(time->TargetFinishSeconds(), AllOf(Gt(45), Lt(170)));
            if (const auto risk = objective.As<RiskScoreObjective>())
                EXPECT_THAT(risk->TargetScore(), AllOf(Gt(2000), Lt(100000)));
            if (const auto traps = objective.As<SpeedTrapObjective>())
                EXPECT_THAT(traps->TargetAverageSpeedKmh(), AllOf(Gt(120), Lt(300)));
        }
    }
};

TEST_F(WholeCareerTest, EveryRaceCanBeOfferedToEveryCarThatMayEnter) {
    const auto& catalogue = AllRaceListHolders_SO::Instance();
    for (const auto& chapter : catalogue->allChaptersHolder->chapterHolderSos) chapter->UnlockChapter();
    Quenbrel::CarSystem::EventManager::RaceCategoriesUnlocked({});  // brings the dares

    for (const auto& series : catalogue->GetAllCategories())
        for (const auto& race : series->raceSOList) {
            SCOPED_TRACE(race->name);
            const auto cars = WeakestAndStrongestFor(*race);
            List<float> differences;
            for (const auto& own : cars) {
                const auto car = RacePlayerCarResolver::Resolve(race, own);
                ExpectRivals(race, car);
                ExpectTargets(race, car);
                const auto difficulty = CalculateDifficulty::Calculate(car, race);
                EXPECT_NE(difficulty.Difficulty, Difficulty::LOCKED);
                differences.push_back(difficulty.StrengthDifference);
            }
            if (series->raceCategory == RaceCategory::Career) EXPECT_GT(differences[0], differences[1]);

            const float win = series->GetCashRewardValue(race->raceIndex, series->carClass, true);
            if (race->GameMode() != GameMode::FreeRide)
                EXPECT_GT(win, series->GetCashRewardValue(race->raceIndex, series->carClass, false));
            for (const auto& reward : race->GetRewards()) EXPECT_NO_THROW(reward->ToText());
            for (const auto& demand : race->requirements.requirementList) EXPECT_NE(demand->LocalizedUITextForRequirement(), "");
        }
}

constexpr const char* kReferenceCars[]{"wick", "fennet", "tessen", "faldra", "orrery"};  // by chapter

TEST_F(WholeCareerTest, TheExpectedCarNeverMeetsAWall) {
    for (int chapter = 0; chapter < 5; ++chapter)
        for (const auto& race : Series(Format("ch{0}_career", chapter + 1))->raceSOList) {
            const auto car = Car(kReferenceCars[chapter], 4 * static_cast<float>(race->raceIndex) / 7);
            EXPECT_TRUE(race->requirements.isRequirementMeets(car)) << race->name;
            EXPECT_LE(CalculateDifficulty::Calculate(car, race).Difficulty,
                      race->raceIndex < 4 ? Difficulty::NORMAL : Difficulty::HARD)
                << race->name;
        }
}

TEST_F(WholeCareerTest, NoLeaderRacesAStockCar) {
    for (int chapter = 0; chapter < 5; ++chapter) {
        const auto& leader = Series(Format("ch{0}_career", chapter + 1))->raceSOList.back();
        EXPECT_FALSE(leader->requirements.isRequirementMeets(Car(kReferenceCars[chapter], 0))) << leader->name;
    }
}

}  // namespace
