#include "challenges/game/daily_challenge_service.h"
#include "challenges/game/daily_goals_rewards.h"
#include "challenges/session/view_data.h"
#include "engine/ui/selectable.h"
#include "foundation/time/online_time.h"
#include "support/menu_test.h"
#include "ui/race/daily_goals/challenge_description_formatter.h"
#include "ui/race/daily_goals/challenge_rows.h"
#include "ui/race/daily_goals/daily_goals_view_manager.h"

namespace {

struct DailyGoalsTest : MenuTest {
    static const List<Ref<DailyGoalProgressRow>>& Rows() { return Scenes::FindFirst<DailyGoalsViewManager>()->Rows(); }
    static int Claimed() {
        return std::ranges::count(Rows(), ChallengeProgressState::Completed,
                                  [](const auto& row) { return row->challenge.State; });
    }
    static bool HomeSaysSo() { return !!Scenes::FindFirst<DailyGoalsNotificationUI>(); }
    static bool CanClaimAll() { return Eyes::Controls("Claim all")[0]->IsInteractable(); }
};

TEST_F(DailyGoalsTest, WithoutABoardTheScreenIsEmptyAndCanBeLeft) {
    DailyChallengeService::Shutdown();
    LogCapture log;
    Click("Main Menu/Daily Goals");
    EXPECT_TRUE(log.Has("Daily challenge board could not be opened."));
    EXPECT_TRUE(Rows().empty());
    EXPECT_FALSE(CanClaimAll());
    Back();
    EXPECT_EQ(Node(), "Start");
}

TEST_F(DailyGoalsTest, EachGoalPaysOnceAndAllTenOnceMore) {
    EXPECT_FALSE(HomeSaysSo());
    Click("Main Menu/Daily Goals");
    ASSERT_EQ(Rows().Count(), 10);
    EXPECT_FALSE(CanClaimAll());
    DailyChallengeService::DebugCompleteAllOnCurrentBoard();
    Settle();
    Back();
    EXPECT_TRUE(HomeSaysSo());
    Click("Main Menu/Daily Goals");

    const auto wealth = [] { return Balance(LocalCurrencyType::CASH) + Balance(LocalCurrencyType::GOLD); };
    double promised = wealth() + Scenes::FindFirst<DailyGoalsViewManager>()->dailyGoalsRewardsSo->completionRewardAmount;
    for (const auto& row : Rows()) promised += row->challenge.RewardAmount;
    Click("Claim");
    EXPECT_EQ(Claimed(), 1);
    Click("Claim all");
    EXPECT_EQ(Claimed(), 10);
    EXPECT_FALSE(CanClaimAll());
    Back();
    EXPECT_FALSE(HomeSaysSo());
    Click("Main Menu/Daily Goals");
    EXPECT_EQ(wealth(), promised);
}

TEST_F(DailyGoalsTest, HomeForgetsYesterdaysGoalsAtMidnight) {
    DailyChallengeService::DebugCompleteAllOnCurrentBoard();
    EXPECT_TRUE(HomeSaysSo());
    OnlineTime::Instance().difference = OnlineTime::Instance().difference + TimeSpan::FromDays(1);
    RunSeconds(1);
    EXPECT_FALSE(HomeSaysSo());
}

TEST_F(DailyGoalsTest, GoalsThatAWrongDateHasEndedSaySo) {
    DailyChallengeService::DebugCompleteAllOnCurrentBoard();
    for (const int days : {1, -1}) {
        OnlineTime::Instance().difference = OnlineTime::Instance().difference + TimeSpan::FromDays(days);
        Click("Main Menu/Daily Goals");
        EXPECT_EQ(Eyes::SeesText("goals are over"), days < 0);
        for (const auto& row : Rows()) EXPECT_EQ(row->claimedText->IsActiveSelf(), days < 0) << "what was reached is paid then";
        Back();
        Click("Main Menu/Season Pass");
        EXPECT_EQ(Eyes::SeesText("challenges are over"), days < 0);
        Back();
    }
}

TEST_F(DailyGoalsTest, AWinThatCountsInOneModeOnlySaysSo) {
    ChallengeViewData goal;
    goal.TypeId = "race.win";
    goal.TargetValue = 1;
    goal.Parameters["gameMode"] = "RiskScore";
    EXPECT_EQ(ChallengeDescriptionFormatter::GetDescription(goal), "Win a risk race");
}

TEST_F(DailyGoalsTest, GoalsAreToldInWords) {
    const struct {
        const char *type, *stat;
        double target;
        const char *description, *progress;
    } cases[] = {
        {"race.win", "", 1, "Win a race", "1/1"},
        {"race.win", "", 4, "Win 4 races", "1/4"},
        {"currency.earn", "", 4000, "Earn 4,000 cash", "1/4000"},
        {"race.stat.total", "nearMiss", 15, "Get 15 near misses", "1/15"},
        {"race.stat.total", "unheardOf", 2, "its-id", "1/2"},
    };
    for (const auto& each : cases) {
        ChallengeViewData goal;
        goal.DefinitionId = "its-id";
        goal.TypeId = each.type;
        goal.Parameters["stat"] = each.stat;
        goal.CurrentValue = 1.9;
        goal.TargetValue = each.target;
        EXPECT_EQ(ChallengeDescriptionFormatter::GetDescription(goal), each.description);
        EXPECT_EQ(ChallengeDescriptionFormatter::GetProgress(goal), each.progress);
    }
}

}  // namespace
