#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "career/progression/ai_setter.h"
#include "career/progression/calculate_difficulty.h"
#include "career/progression/dynamic_difficulty.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "career/progression/opponent_matchmaker.h"
#include "career/progression/progression_model.h"
#include "career/progression/social_rewards.h"
#include "career/progression/track_time_model.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/looks/customization_group.h"
#include "cars/performance/car_stat_table.h"
#include "cars/upgrades/upgrade_lines.h"
#include "support/progress_test.h"

namespace {

struct ProgressionTest : ProgressTest {
    static ProgressionModel_SO& Model() { return *ProgressionModel_SO::Instance(); }
    static float Points(const Ref<CarDatabase_SO>& car) { return car->carUpgradeVariablesHolder->GetVehiclePoint(); }
    static List<Ref<AICarHolder>> Rivals(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car,
                                         Ref<DynamicDifficulty> by = {}) {
        const auto& series = race->raceCategoryListHolder;
        const auto setter = New<AISetterManager>(series, by ? by : RaceConstants_SO::Instance()->GetCategoryDifficulty(series));
        setter->SetSelectedCar(car);
        setter->SetAIs(race);
        return setter->PreparedOpponents;
    }
};

TEST_F(ProgressionTest, AChapterPaysForItsCarsUpgrades) {
    for (const ChapterSummary& summary : Model().GetChapterSummaries()) {
        const auto& chapter = AllRaceListHolders_SO::Instance()->allChaptersHolder->chapterHolderSos[summary.Chapter];
        float cash = 0;
        int subscribers = 0;
        for (const auto& series : chapter->GetAllRaceCategoryListHolders())
            for (const auto& race : series->raceSOList) {
                subscribers += race->SubscriberReward();
                if (!race->givesSubscribers) continue;
                cash += series->GetCashRewardValue(race->raceIndex, series->carClass, true);
                if (!race->masteryTiers.empty()) cash += static_cast<float>(race->GetMasteryRewardAmount(0));
            }
        EXPECT_NEAR(cash, summary.Budget * 0.85f, 200) << chapter->id;
        EXPECT_GT(cash, summary.UpgradeCost);
        EXPECT_NEAR(subscribers, 1000 << summary.Chapter, 25);
    }
    const auto cost = [](float level) { return ProgressionModel_SO::UpgradeCost(CarClass::D, level); };
    EXPECT_EQ(cost(0), 0);
    EXPECT_EQ(cost(2.5f), (cost(2) + cost(3)) / 2);
    EXPECT_EQ(cost(7), cost(5));
}

TEST_F(ProgressionTest, FaultsOfTheContentThrowAndLeaveNoTable) {
    const auto faultAfter = [](const std::function<void(ProgressionModel_SO&)>& change) -> std::string {
        const auto model = Clone(ProgressionModel_SO::Instance());
        change(*model);
        try {
            model->GetChapterSummaries();
        } catch (const std::logic_error& error) {
            EXPECT_THROW(model->GetChapterSummaries(), std::logic_error);
            return error.what();
        }
        return "";
    };
    using testing::HasSubstr;
    EXPECT_EQ(faultAfter([](auto&) {}), "");
    EXPECT_THAT(faultAfter([](auto& model) { model.chapters.pop_back(); }), HasSubstr("4 chapter gücü girilmiş, oyunda 5"));
    EXPECT_THAT(faultAfter([](auto& model) { model.chapters[2].ReferenceCar = nullptr; }), HasSubstr("Ch3: referans araba"));
    EXPECT_THAT(faultAfter([](auto& model) { model.trackTime = nullptr; }), HasSubstr("Track Time Model atanmamış"));
    EXPECT_THAT(faultAfter([](auto& model) {
                    model.sources[0].Cash = ProgressionValueSource::Authored;
                    model.chapters[0].BudgetMultiplier = 0.1f;
                }),
                HasSubstr("Ch1: authored gelir (4000)"));
}

TEST_F(ProgressionTest, RivalsAreMeasuredAgainstTheExpectationTheGarageOrTheCar) {
    const auto story = Series("ch1_career")->raceSOList[2], stunt = Series("ch1_stunts")->raceSOList[1];
    const auto job = Series("ch1_jobs")->raceSOList[7];
    const auto best = [&](const auto& race, float level) { return Points(Rivals(race, Car("wick", level))[0]->carDatabase); };
    EXPECT_EQ(best(story, 0), best(story, 5));
    EXPECT_NEAR(best(job, 4), Points(Car("wick")) * 0.95f, 2);
    EXPECT_LT(best(stunt, 1), best(stunt, 3));
    Series("ch1_stunts")->SavedDifficultiesData.Capture(0);
    EXPECT_NEAR(best(stunt, 1), best(stunt, 5), 1);
    EXPECT_GT(Model().PlayerDifficulty(story, Car("wick", 0)), Model().PlayerDifficulty(story, Car("wick", 3)));
    EXPECT_EQ(Model().PlayerDifficulty(job, Car("wick", 2)), 1);
}

TEST_F(ProgressionTest, NobodyWhoIsShownBeforeTheRaceWearsThePlateOfANewPlayersCar) {
    const auto plateOf = [](const Ref<CarDatabase_SO>& car) {
        return car->customizationGroupDict.At(CustomizationType::LicensePlateText)->DefaultItemId();
    };
    for (const auto& series : AllRaceListHolders_SO::Instance()->items)
        for (const auto& race : series->raceSOList)
            for (const auto& rival : race->aICarHolderList)
                if (rival->driver && race->GameMode() != GameMode::EscapeFromPolice)
                    EXPECT_NE(plateOf(rival->carDatabase), plateOf(Car("wick"))) << rival->driver->DriverName();
}

TEST_F(ProgressionTest, RivalsWhoAreShownBeforeTheRaceComeInTheLooksOfTheirPicture) {
    for (const auto& car : AllCarsDatabase_SO::Instance()->items)
        for (const auto& [type, group] : car->customizationGroupDict) group->savedItemId = group->itemList.back()->ID();
    int shown = 0;
    for (const auto& race : Series("ch1_career")->raceSOList) {
        const auto rivals = Rivals(race, Car("wick"));
        for (int i = 0; i < rivals.Count(); ++i) {
            if (!race->aICarHolderList[i]->driver) continue;
            ++shown;
            for (const auto& [type, group] : rivals[i]->carDatabase->customizationGroupDict)
                EXPECT_EQ(group->SavedItemId(), group->DefaultItemId());
        }
    }
    EXPECT_EQ(shown, 5);  // the first rival, two patrols, the lieutenant and the leader
    EXPECT_NE(Car("wick")->customizationGroupDict.At(CustomizationType::BodyColor)->savedItemId, CustomizationGroup::kNone);
}

TEST_F(ProgressionTest, TheSameRaceHasTheSameRivalsAndTheyAreCopies) {
    const auto describe = [&] {
        std::string text;
        for (const auto& rival : Rivals(Series("ch2_career")->raceSOList[6], Car("fennet", 3))) {
            EXPECT_NE(rival->carDatabase, Car(rival->carDatabase->id));
            const auto& paint = rival->carDatabase->customizationGroupDict.At(CustomizationType::BodyColor);
            text += rival->driver->DriverName() + OpponentMatchmaker::Describe(*rival->MatchPlan) + paint->SavedItemId() + "\n";
        }
        return text;
    };
    EXPECT_EQ(describe(), describe());
    for (const auto& car : AllCarsDatabase_SO::Instance()->items)
        EXPECT_TRUE(car->id == "fennet" || car->carUpgradeVariablesHolder->IsDefault());
}

TEST_F(ProgressionTest, TheMatchmakerKeepsTheAuthoredCarWhileItCan) {
    using enum OpponentMatchStatus;
    const auto& stats = *CarStatTable_SO::Instance();
    const auto settings = New<OpponentDifficultySettings_SO>();
    const auto zibi = Car("zibi");
    const float most = stats.GetVehiclePointRange(zibi->carModelSO->performanceProfile).max;
    const auto plan = [&](List<OpponentSlotRequest> slots) {
        return OpponentMatchmaker::Plan(OpponentMatchPlayer::FromCar(Car("fennet")), slots,
                                        AllCarsDatabase_SO::Instance()->InGameItems(), 7, *settings, stats);
    };
    const std::tuple<float, bool, OpponentMatchStatus, bool> cases[]{{0.95f, false, Ok, true},
                                                                     {1.01f, false, ClampedWithinTolerance, true},
                                                                     {1.03f, false, Substituted, false},
                                                                     {1.03f, true, ClampedLocked, true},
                                                                     {9, false, ClampedNoCandidate, false}};
    for (const auto& [factor, locked, status, kept] : cases) {
        const OpponentSlotPlan slot = plan({{zibi, most * factor, locked}})[0];
        EXPECT_EQ(slot.Status, status) << factor;
        EXPECT_EQ(slot.Car == zibi, kept) << factor;
        if (status == Ok || status == Substituted) EXPECT_NEAR(slot.VehiclePoint, most * factor, 1);
    }
    const auto two = plan({{{}, most}, {{}, most}});
    EXPECT_TRUE(two[0].Car != two[1].Car && two[0].Car != Car("fennet") && two[1].Car != Car("fennet"));
    EXPECT_THROW(plan({{{}, most, true}}), std::logic_error);
    settings->allowSubstitution = false;
    EXPECT_EQ(plan({{zibi, most * 1.2f}})[0].Status, ClampedSubstitutionDisabled);

    EXPECT_EQ(static_cast<uint32_t>(OpponentMatchmaker::StableSeed("", "")), (2166136261u ^ '|') * 16777619u);
    EXPECT_NEAR(settings->GetDifficulty(0.99f), 1.5f, 1e-4);
    EXPECT_NEAR(settings->GetVehiclePointRatio(2.5f), 1.065f, 1e-4);
}

// Without the matchmaker, as in a chase, each strategy sets the levels itself.
TEST_F(ProgressionTest, EveryStrategyBringsPatrolCarsToItsTarget) {
    const auto chase = Series("ch1_stunts")->raceSOList[3];
    const auto byCurve = New<DynamicDifficultyBasedOnPredefinedBasedOnCar>();
    byCurve->progressOffsetCurve = Curve::Constant(2);
    const List<Ref<DynamicDifficulty>> strategies{Series("ch1_career")->difficultyGraph, Series("ch1_stunts")->difficultyGraph,
                                                  Series("ch1_jobs")->difficultyGraph, byCurve, Model().Difficulty()};
    const auto car = Car("wick", 2.3f);
    for (const auto& strategy : strategies) {
        SCOPED_TRACE(EnumName(strategy->DynamicDifficultyType()));
        const auto police = Rivals(chase, car, strategy);
        const float target =
            strategy->GetTargetAverageUpgradeLevel(3, Series("ch1_stunts"), car, chase->GameMode()).GetTargetVP();
        EXPECT_NEAR(Points(police[0]->carDatabase), target, 50);
        EXPECT_LE(Points(police[1]->carDatabase), Points(police[0]->carDatabase));
    }
}

TEST_F(ProgressionTest, TimesFollowTheExpectedCarAndDeliveriesTheDrivenOne) {
    const auto model = Clone(ProgressionModel_SO::Instance());
    model->useGhostTimeTargets = false;
    model->humanAllowanceRatio = 0.1f;
    model->timeSlackByDifficulty = Curve::Constant(0.2f);
    model->ghostDriverRatioByDifficulty = Curve::Constant(0.5f);
    model->masteryTimeFactors = {0.9f};
    const auto trial = Series("ch1_trials")->raceSOList[2], pizza = Series("ch1_jobs")->raceSOList[0];
    const auto target = [&](const auto& race, const Ref<ObjectiveBase>& objective, const Ref<CarDatabase_SO>& car = {}) {
        return model->GetTimeTarget(race, objective, 77, car);
    };
    const float main = target(trial, trial->Objectives()[0]);
    EXPECT_NEAR(main, model->TrackSeconds(trial, model->GetExpectedVehiclePoint(trial)) * 1.1f * 1.2f, 0.5f);
    EXPECT_NEAR(target(trial, trial->masteryTiers[0].objective), main * 0.9f, 0.5f);
    EXPECT_THROW(target(trial, trial->masteryTiers[1].objective), std::logic_error) << "it has no factor";
    EXPECT_EQ(target(Series("ch1_career")->raceSOList[4], {}), 77) << "a chase keeps its own limit";

    EXPECT_TRUE(model->TimeTargetNeedsCar(pizza) && !model->TimeTargetNeedsCar(trial));
    EXPECT_THROW(target(pizza, {}), std::logic_error);
    EXPECT_NEAR(target(pizza, {}, Car("zibi")), model->TrackSeconds(pizza, Points(Car("zibi")) * 0.95f) * 1.5f, 0.5f);
    EXPECT_EQ(std::pair(model->RoundTime(61.25f), model->RoundTime(61.75f)), std::pair(61.f, 62.f));
}

TEST_F(ProgressionTest, ARaceIsLabelledByTheLeadOfItsRivals) {
    using enum Difficulty;
    const auto story = Series("ch1_career"), sponsors = Series("ch1_sponsors");
    const auto car = Car("wick", 2);
    const float level = car->carUpgradeVariablesHolder->GetVehiclePointPerAverageLevel();
    for (const auto& [levelsAhead, label] : {std::pair(-1.f, EASY), {0, NORMAL}, {1, HARD}, {2, EXTREME}}) {
        const auto found = CalculateDifficulty::Calculate(car, story->raceSOList[2], story, RaceConstants_SO::Instance(),
                                                          levelsAhead * level, true);
        EXPECT_EQ(found.Difficulty, label);
        EXPECT_NEAR(found.StrengthDifference, levelsAhead, 0.001f);
    }
    EXPECT_EQ(CalculateDifficulty::Calculate({}, story->raceSOList[2]).Difficulty, LOCKED);
    EXPECT_EQ(CalculateDifficulty::Calculate({}, sponsors->raceSOList[0]).Difficulty, NORMAL) << "a sponsor's needs no car";
}

TEST_F(ProgressionTest, SubscribersRiseThroughASeriesAndFollowersComeByThePoint) {
    const auto social = New<SocialRewardSettings_SO>();
    const auto& story = Series("ch1_career")->raceSOList;
    EXPECT_THROW(social->GetSubscriberReward(story[0]), std::logic_error);
    social->chapters.resize(5);
    EXPECT_GT(social->GetSubscriberReward(story.back()), 5 * social->GetSubscriberReward(story[0]));
    int all = 0;
    for (const auto& series :
         AllRaceListHolders_SO::Instance()->allChaptersHolder->chapterHolderSos[0]->GetAllRaceCategoryListHolders())
        for (const auto& race : series->raceSOList) all += social->GetSubscriberReward(race);
    EXPECT_NEAR(all, social->chapters[0].subscriberTotal, 50) << "each is rounded";
    EXPECT_EQ(social->GetSubscriberReward(Series("ch1_jobs")->raceSOList[0]), 0);
    EXPECT_EQ(std::pair(social->GetFollowerReward(story[0], 999, true), social->GetFollowerReward(story[0], 999, false)),
              std::pair(29, 14));
}

TEST(TrackTime, BendsTrafficAndWeakCarsCostTime) {
    const auto model = New<TrackTimeModel_SO>();
    const auto seconds = [&](const List<Vector2>& route, float points = 1000, TrafficDensity density = TrafficDensity::Low) {
        return model->AiSeconds(model->Geometry(route, "route"), "route", points, density);
    };
    const List<Vector2> straight{{0, 0}, {0, 0.01f}, {0, 1000}}, bent{{0, 0}, {0, 500}, {500, 500}};
    const TrackTimeGeometry geometry = model->Geometry(straight, "straight");
    EXPECT_EQ(geometry.Steps, 201);
    EXPECT_NEAR(geometry.CornerLimits[100], 4394, 1);
    EXPECT_THAT(model->TrapPoints(geometry, 2, 150), testing::ElementsAre(132, 200));
    EXPECT_GT(seconds(bent), seconds(straight) + 2);
    EXPECT_LT(seconds(straight, 2000), seconds(straight) - 2);
    EXPECT_FLOAT_EQ(seconds(straight, 1000, TrafficDensity::High), seconds(straight) * 1.24f);
    EXPECT_THROW(seconds({{0, 0}, {0, 165}}), std::logic_error);
    EXPECT_NEAR(model->Interpolate(1191, &ReferenceCar::Power), 142.5, 0.01);

    model->maxAcceleration = 0;  // it holds its 120 km/h over the 835 m that are timed
    EXPECT_NEAR(seconds(straight), 835 / (120 / 3.6) + 2.653, 0.001);
}

}  // namespace
