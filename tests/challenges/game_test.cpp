// The challenges and achievements of the running game.
#include "app/save/save_manager.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "challenges/achievements/game_services.h"
#include "challenges/achievements/game_services_progress.h"
#include "challenges/game/daily_challenge_service.h"
#include "challenges/game/event_bridge.h"
#include "challenges/game/reward_granters.h"
#include "challenges/game/season_challenge_service.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/store_variables.h"
#include "engine/app/loop.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/online_time.h"
#include "race/objectives/delivery_objective.h"
#include "support/progress_test.h"

namespace {

class GameChallengesTest : public ProgressTest {
protected:
    static void Reach(const ChallengeViewData& goal) {
        ChallengeSystemService::Session().Runtime->Engine.DebugForceReady(goal.InstanceId);
    }
    static ChallengeViewData Goal(size_t slot) {
        return *ChallengeSystemService::TryGetChallenge(DailyChallengeService::CurrentBoard()->Slots[slot].Challenge.InstanceId);
    }
    static GameServicesProgress_SO& Counters() {
        return *SaveManager::Instance()->gameServicesProgress.As<GameServicesProgress_SO>();
    }
    static void DamageSave(std::string_view sound, std::string_view damaged) {
        SaveableDatabaseRootOnly_Base::FinishPendingSaves();
        GlobalVariablesHolder_SO& globals = *GlobalVariablesHolder_SO::Instance();
        globals.SaveInstant(Replace(globals.SaveDataString(), sound, damaged));
        globals.ChallengeSaveData = ChallengeSaveData::Empty();  // as in a program that has just begun
    }
    static void PassDays(int days) {
        OnlineTime::Instance().difference = OnlineTime::Instance().difference + TimeSpan::FromDays(days);
        RunSeconds(0.5);
    }
};

TEST_F(GameChallengesTest, AllTenGoalsPayOnceMoreAndTomorrowBringsNewOnes) {
    const ChallengeRewardDefinition all{"localCurrency", "GOLD", 20};
    const double cash = Balance(LocalCurrencyType::CASH), gold = Balance(LocalCurrencyType::GOLD);
    DailyChallengeService::DebugCompleteAllOnCurrentBoard();
    for (size_t slot = 0; slot < 10; ++slot) {
        EXPECT_EQ(DailyChallengeService::TryClaimCompletionReward(all).Status, ChallengeClaimStatus::NotReady);
        EXPECT_TRUE(ChallengeSystemService::Claim(Goal(slot).InstanceId).Changed());
    }
    EXPECT_EQ(DailyChallengeService::TryClaimCompletionReward(all).Status, ChallengeClaimStatus::Claimed);
    EXPECT_EQ(DailyChallengeService::TryClaimCompletionReward(all).Status, ChallengeClaimStatus::AlreadyClaimed);
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), cash + 6 * 300);
    EXPECT_EQ(Balance(LocalCurrencyType::GOLD), gold + 4 * 5 + 20);

    PassDays(1);
    EXPECT_FALSE(DailyChallengeService::IsCompletionRewardClaimed());
    EXPECT_EQ(Goal(0).State, ChallengeProgressState::InProgress);
}

TEST_F(GameChallengesTest, OnlyCashThatWasEarnedCounts) {
    using enum AnalyticItemSourceCategory;
    for (const AnalyticItemSource& source :
         {AnalyticItemSource(store_item, "a"), {offer, "b"}, {daily_goals, "challenge", "c"}, {other, "race"}})
        LocalCurrencyManager_SO::Instance()->Add(LocalCurrencyType::CASH, 100, source);
    LocalCurrencyManager_SO::Instance()->Add(LocalCurrencyType::GOLD, 7, {other, "race"});
    EXPECT_EQ(Goal(3).CurrentValue, 100);
    EXPECT_EQ(Counters().CareerEarnings, 200);
}

TEST_F(GameChallengesTest, ARaceThatIsWonMovesGoalsAndAchievementsAndOneThatIsLeftEndsTheStreak) {
    LogCapture log;
    Start("ch1_career/1", {.traffic = false});
    CarryToFinish();
    ASSERT_TRUE(RunUntilResults());
    for (const size_t slot : {0u, 1u, 2u}) EXPECT_EQ(Goal(slot).CurrentValue, 1) << Goal(slot).DefinitionId;
    EXPECT_EQ(Counters().RaceWins, 1);
    EXPECT_TRUE(log.Has("first_win 100% (1/1)"));

    for (const auto& [left, streak] : {std::pair("FreeRide", 1), {"ch1_career/1", 0}}) {
        Leave();
        Start(left, {.traffic = false});
        RaceHub::QuitRace();
        EXPECT_EQ(Goal(0).CurrentValue, 1);
        EXPECT_EQ(Goal(2).CurrentValue, streak) << left;
    }
}

TEST_F(GameChallengesTest, ARideCountsItsDistanceAlsoWhenTheWindowIsClosed) {
    for (Event<>* end : {&RaceHub::OnQuitRace, &Loop::OnQuit}) {
        const double before = Counters().DrivenKm;
        Start("FreeRide", {.traffic = false});
        RunSeconds(4);
        (*end)();
        EXPECT_GT(Counters().DrivenKm, before + 0.01);
        Leave();
    }
}

TEST_F(GameChallengesTest, ADeliveryThatIsWreckedOnTheWayHasNotReachedTheFinish) {
    std::optional<RaceChallengeStats> told;
    const Handler<const RaceFinishedChallengeEvent&, const Race_SO_Base&> hear(
        [&](const RaceFinishedChallengeEvent& race, const Race_SO_Base&) { told = race.Stats; });
    ChallengeEventBridge::RaceReported += hear;
    for (const bool isWrecked : {true, false}) {
        Start("Delivery", {.traffic = false});
        RunSeconds(2);
        if (isWrecked) Variables().PlayedRace->GetObjectiveByType<DeliveryObjective>()->FailTerminally();
        else CarryToFinish();
        ASSERT_TRUE(RunUntilResults());
        EXPECT_EQ(told.value().ReachedFinish, !isWrecked);
        Leave();
    }
    ChallengeEventBridge::RaceReported -= hear;
}

TEST_F(GameChallengesTest, ASeasonsChallengeClaimsItselfAlsoWhenItWasReadyBefore) {
    const Ref<SeasonPassData> season = New<SeasonPassData>();
    season->id = "test";
    season->startTime = ChallengeClock::UtcNow().AddHours(-1);
    season->endTime = ChallengeClock::UtcNow().AddDays(3);
    SeasonChallengeService::Initialize(*season);
    const List<ChallengeBoardSlotViewData> slots = SeasonChallengeService::Daily()->Board()->Slots;
    const List<std::string>& paid = StoreVariables_SO::Instance()->SeasonPassLevelData->challengeXpTransactions;
    ChallengeEngine& engine = ChallengeSystemService::Session().Runtime->Engine;

    engine.DebugForceReady(slots[0].Challenge.InstanceId);
    EXPECT_EQ(paid.size(), 1u);
    SeasonChallengeService::Shutdown();
    engine.DebugForceReady(slots[1].Challenge.InstanceId);
    PassDays(1);
    SeasonChallengeService::Initialize(*season);
    EXPECT_EQ(paid.size(), 2u);
    EXPECT_EQ(SeasonChallengeService::Daily()->Period->Id, "season:test:day:2");
    PassDays(3);
    EXPECT_EQ(SeasonChallengeService::Weekly()->Status, ChallengeBoardRefreshStatus::OutsideSchedule);
}

TEST_F(GameChallengesTest, ASeasonsRewardStaysDueUntilItIsGranted) {
    Ref<SeasonPassLevelData>& level = StoreVariables_SO::Instance()->SeasonPassLevelData;
    const Ref<SeasonPassLevelData> kept = std::exchange(level, nullptr);  // so that every grant fails
    LogCapture log;
    Reach(SeasonChallengeService::Daily()->Board()->Slots[0].Challenge);
    OnlineTime::Instance().difference = OnlineTime::Instance().difference + TimeSpan::FromDays(1);
    SeasonChallengeService::Refresh();
    EXPECT_TRUE(SeasonChallengeService::Daily()->Changed() && log.Has("is still due"));

    level = kept;
    for (int i = 0; i < 2; ++i) SeasonChallengeService::Refresh();
    EXPECT_EQ(level->challengeXpTransactions.size(), 1u);
}

TEST_F(GameChallengesTest, AClockThatJumpsAheadAndBackLosesNoRewardAndPaysNoneTwice) {
    const double cash = Balance(LocalCurrencyType::CASH);
    Reach(Goal(0));
    Reach(Goal(1));
    ChallengeSystemService::Claim(Goal(0).InstanceId);
    Restart(kToday.AddDays(3));
    LogCapture log;
    for (int i = 0; i < 2; ++i) Restart(kToday.AddHours(1));
    EXPECT_TRUE(log.Has("The board 'daily-goals' is closed for the period 'daily-goals:2026-03-04'. The clock has gone back"));
    EXPECT_EQ(Balance(LocalCurrencyType::CASH), cash + 2 * 300);
    Restart(kToday.AddDays(1));
    EXPECT_EQ(Goal(0).State, ChallengeProgressState::InProgress);
}

TEST_F(GameChallengesTest, ADamagedSaveHasABoardAtOnceAndNoGoalIsPaidTwice) {
    const struct {
        const char *sound, *damaged;
        const char* line;
    } cases[] = {
        {R"("boards":[)", R"("boards":7,"was":[)", "made anew"},
        {R"("definition":"finish-)", R"("definition":"gone-)", "made anew"},
        {R"("receipts":[)", R"("receipts":"none","was":[)", "cannot be read"},
    };
    DateTime day = kToday;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.damaged);
        const double cash = Balance(LocalCurrencyType::CASH);
        const ChallengeViewData claimed = Goal(1);
        Reach(claimed);
        Reach(Goal(2));
        ChallengeSystemService::Claim(claimed.InstanceId);
        DamageSave(one.sound, one.damaged);

        LogCapture log;
        Restart(day);
        EXPECT_TRUE(log.Has(one.line));
        ASSERT_TRUE(DailyChallengeService::CurrentBoard());
        EXPECT_EQ(ChallengeSystemService::Claim(claimed.InstanceId).Status, ChallengeClaimStatus::AlreadyClaimed);
        EXPECT_EQ(ChallengeSystemService::Claim(Goal(2).InstanceId).Status, ChallengeClaimStatus::Claimed);
        EXPECT_EQ(Balance(LocalCurrencyType::CASH), cash + 2 * 300);
        Restart(day = day.AddDays(1));
        ASSERT_TRUE(DailyChallengeService::CurrentBoard());
    }
}

TEST_F(GameChallengesTest, TheBonusForAllGoalsIsPaidOnceWheneverTheReceiptsAreLost) {
    const ChallengeRewardDefinition all{"localCurrency", "GOLD", 20};
    const auto loseReceipts = [this] {
        DamageSave(R"("receipts":[)", R"("receipts":"none","was":[)");
        LogCapture log;
        Restart(kToday);
        EXPECT_TRUE(ChallengeSystemService::Session().SaveData->RewardReceipts.empty());
    };
    DailyChallengeService::DebugCompleteAllOnCurrentBoard();
    for (size_t slot = 0; slot < 10; ++slot) ChallengeSystemService::Claim(Goal(slot).InstanceId);
    const double gold = Balance(LocalCurrencyType::GOLD);

    loseReceipts();
    EXPECT_EQ(DailyChallengeService::TryClaimCompletionReward(all).Status, ChallengeClaimStatus::Claimed);
    loseReceipts();
    EXPECT_TRUE(DailyChallengeService::IsCompletionRewardClaimed());
    EXPECT_EQ(DailyChallengeService::TryClaimCompletionReward(all).Status, ChallengeClaimStatus::AlreadyClaimed);
    EXPECT_EQ(Balance(LocalCurrencyType::GOLD), gold + 20);
}

TEST(ChallengeGranter, HasPaidWhenOnlyAListenerFails) {
    struct FailingWallet : IChallengeCurrencyWallet {
        double balance = 0;
        bool credits = true;
        std::string sourceName;
        double GetBalance(LocalCurrencyType) const override { return balance; }
        void Add(LocalCurrencyType, double amount, const AnalyticItemSource& source) override {
            balance += credits ? amount : 0;
            sourceName = source.Source;
            throw std::runtime_error("failed");
        }
    } wallet;
    LocalCurrencyChallengeRewardGranter granter(wallet);
    const ChallengeRewardGrant grant{"tx", "daily-goals:daily-goals:2026-01-01:completion", {"localCurrency", "GOLD", 20}};
    EXPECT_NO_THROW(granter.Grant(grant));
    EXPECT_EQ(wallet.sourceName, "daily-goals:completion");
    wallet.credits = false;
    EXPECT_THROW(granter.Grant(grant), std::runtime_error);
}

TEST(GameServices, SendOnlyWhatHasGrownAndAllAgainOnSigningIn) {
    GameServices::ResetStatics();
    GameServices::CreatePlatform();
    LogCapture log;
    const std::string line = "[GameServices] (no platform) first_win 100% (1/1), street_legend 40% (2/5), race_wins = 7";
    for (const int wins : {7, 3}) {
        GameServices::Achievements::Unlock("first_win");
        GameServices::Achievements::SetProgress("street_legend", 2);
        GameServices::Leaderboards::Submit("race_wins", wins);
        GameServices::Flush();
    }
    EXPECT_THAT(log.messages, testing::ElementsAre(line));
    GameServices::NotifySignedIn();
    EXPECT_EQ(std::ranges::count(log.messages, line), 2);
    GameServices::Achievements::Unlock("no_such");
    EXPECT_TRUE(log.Has("Unknown achievement key 'no_such'"));
}

}  // namespace
