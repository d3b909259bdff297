#include "app/save/save_manager.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/core/race_shortcut.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/objectives/race_resolvers.h"
#include "race/results/game_over_world_releaser.h"
#include "race/results/mastery_rewards.h"
#include "support/race_test.h"

namespace {

using ResultsTest = RaceTest;

TEST_F(ResultsTest, TheEndComesInItsOrderAndTheWorldGoesWhenNobodyLooks) {
    Start("HeadToHead", {.traffic = false});
    List<std::string> steps;
    const auto note = [&](auto& event, const char* step) {
        listening.Add(event, [&steps, step](auto...) { steps.push_back(step); });
    };
    note(RaceHub::OnRaceEnd, "end");
    note(RaceHub::OnStartGameOverCam, "camera");
    note(CommonHub::OnPlayerEarnedXp, "experience");
    note(InGameHub::OnFinalizeObjectiveStates, "verdict");
    note(RaceHub::OnRaceResultSet, "result");
    note(InGameHub::OnRaceCategoryUpdatedAfterRace, "paid");
    note(RaceHub::OnGameOverSequenceFinished, "finished");
    note(CarHub::OnAllCarsInRaceDestroyed, "cars gone");
    note(InGameHub::OnRaceWorldReleased, "world gone");

    GameOverWorldReleaser& world = *Registry().GameOverWorldReleaser;
    world.Request([&] { steps.push_back("answered"); });
    CarryToFinish();
    ASSERT_TRUE(RunUntilResults());
    InGameHub::GameOverSnapshotPhaseEnded();
    ASSERT_TRUE(RunUntil([&] { return world.IsReleased(); }));
    EXPECT_FALSE(Player());
    world.Request([&] { steps.push_back("answered at once"); });
    Leave();
    EXPECT_THAT(steps, testing::ElementsAre("end", "camera", "experience", "verdict", "result", "paid", "finished", "cars gone",
                                            "world gone", "answered", "answered at once"));
}

TEST_F(ResultsTest, ARivalOfTheDayKeepsHisNameOnTheResults) {
    const Ref<Race_SO_Base> race = Start("ch1_sponsors/1", {.traffic = false});
    const std::string met = RaceOpponentResolver::ResolveDriverName(race);
    EXPECT_EQ(met, Variables().OpponentCars[0]->driver->DriverName());
    CarryToFinish();
    ASSERT_TRUE(RunUntilResults());
    EXPECT_EQ(RaceOpponentResolver::ResolveDriverName(race), met);
}

TEST_F(ResultsTest, AForcedWinInATestRaceChangesNothingThatIsSaved) {
    RunSeconds(2);  // events of the day begin
    const auto& settings = *OpponentDifficultySettings_SO::Instance();
    for (const Ref<Race_SO_Base>& race : {settings.debugTestRace, settings.debugPoliceTestRace, settings.debugSpeedTrapTestRace}) {
        SCOPED_TRACE(race->name);
        RaceShortcut::Choose(race, RaceShortcut::FindCar(*race, "", {}));
        const std::string before = SaveManager::Instance()->SaveDataString();
        Load();
        RunIntro();
        listening.Add(InGameHub::OnFinalizeObjectiveStates, [race] {
            for (const Ref<ObjectiveBase>& objective : race->Objectives()) objective->ForceAchieved();
        });
        RaceHub::RaceIsOverForCar(Player(), Variables().raceTimeAsSeconds);
        ASSERT_TRUE(RunUntilResults());
        EXPECT_TRUE(race->IsAllObjectivesSuccess());
        EXPECT_EQ(SaveManager::Instance()->SaveDataString(), before);
    }
}

TEST_F(ResultsTest, EachStarOfATrialIsPaidOnce) {
    const Ref<Race_SO_Base> race = RaceShortcut::FindRace("ch1_trials/1");
    const auto secondsOf = [&](int tier) {
        return race->masteryTiers[tier].objective.As<TimeTrialObjective>()->GetTargetFinishSeconds(race);
    };
    const auto balance = [](LocalCurrencyType type) { return LocalCurrencyManager_SO::Instance()->GetCurrencyValue(type); };
    const int cash = race->GetMasteryRewardAmount(0), gold = race->GetMasteryRewardAmount(1);
    ASSERT_GT(cash * gold, 0);
    const struct {
        bool wins;
        float seconds;
        int stars, cash, gold;
    } runs[] = {{false, 1, 0, 0, 0},
                {true, secondsOf(0) + 0.1f, 1, 0, 0},
                {true, secondsOf(0), 2, cash, 0},
                {true, secondsOf(1), 3, 0, gold},
                {true, secondsOf(1), 3, 0, 0}};
    for (const auto& run : runs) {
        const double cashBefore = balance(LocalCurrencyType::CASH), goldBefore = balance(LocalCurrencyType::GOLD);
        RaceRewardBreakdown lines;
        const MasteryRunResult result = MasteryResultResolver::Resolve(race, RaceStarMode::Mastery, run.wins, run.seconds);
        MasteryRewardGranter::GrantNewStars(race, result, "trials", &lines);
        EXPECT_EQ(GlobalVariablesHolder_SO::Instance()->TotalStars, run.stars);
        EXPECT_EQ(balance(LocalCurrencyType::CASH) - cashBefore, run.cash);
        EXPECT_EQ(balance(LocalCurrencyType::GOLD) - goldBefore, run.gold);
        EXPECT_EQ(lines.TotalCash, run.cash);
    }
}

TEST_F(ResultsTest, BonusLinesStandByTheirPriorityBelowTheBase) {
    using enum InGameBonusType;
    RaceRewardBreakdown lines;
    lines.Add(RaceRewardEntry::Base(100));
    for (const InGameBonusType type : {NearMiss, CleanRace, Skarvolt}) lines.Add(RaceRewardEntry::Bonus(type, 10));
    List<InGameBonusType> order;
    for (const RaceRewardEntry& line : lines.Entries()) order.push_back(line.BonusType);
    EXPECT_THAT(order, testing::ElementsAre(BasePriceBonus, Skarvolt, NearMiss, CleanRace));
    EXPECT_EQ(lines.BonusCash, 30);
    EXPECT_EQ(lines.TotalCash, 130);
}

}  // namespace
