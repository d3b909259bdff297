#include "challenges/game/daily_goals_rewards.h"

#include "challenges/definitions/definition.h"
#include "challenges/definitions/vocabulary.h"

DESCRIBE_ENUM(DailyCompletionRewardCurrency, Cash, Gold);
DESCRIBE(DailyGoalsRewards_SO) {
    FIELD(completionRewardCurrency);
    FIELD(completionRewardAmount);
    FIELD(completionRewardSprite);
    FIELD(completionRewardIconSprite);
}

ChallengeRewardDefinition DailyGoalsRewards_SO::BuildCompletionReward() const {
    const bool isCash = completionRewardCurrency == DailyCompletionRewardCurrency::Cash;
    return {ChallengeRewardTypes::LocalCurrency, isCash ? "CASH" : "GOLD", completionRewardAmount};
}
