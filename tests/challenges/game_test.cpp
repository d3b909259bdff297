// The challenges and achievements of the running game.
#include "content/challenges/game/daily_challenge_service.h"
#include "content/challenges/game/event_bridge.h"
#include "content/challenges/game/reward_granters.h"
#include "content/challenges/game/season_challenge_service.h"
#include "content/services/game_services.h"
#include "content/services/game_services_progress.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/store_variables.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/hubs.h"
#include "foundation/save/save_manager.h"
#include "foundation/time/online_time.h"
#include "support/race_test.h"

namespace {

class GameChallengesTest : public RaceTest {
protected:
    static double Balance(LocalCurrencyType type) { return LocalCurrencyManager_SO::Instance()->GetCurrencyValue(type); }
    static ChallengeViewData Goal(size_t slot) {
        return *ChallengeSystemService::TryGetChallenge(DailyChallengeService::CurrentBoard()->Slots[slot].Challenge.InstanceId);
    }
    static GameServicesProgress_SO& Counters() { return *SaveManager::Instance()->gameServicesProgress.As<GameServicesProgress_SO>(); }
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
    for (const AnalyticItemSource& source : {AnalyticItemSource(store_item, "a"), {offer, "b"}, {daily_goals, "challenge", "c"}, {other, "race"}})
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

    Leave();
    Start("ch1_career/1", {.traffic = false});
    RaceHub::QuitRace();
    EXPECT_EQ(Goal(0).CurrentValue, 1);
    EXPECT_EQ(Goal(2).CurrentValue, 0);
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
