#pragma once

#include "engine/assets/asset.h"

struct ChallengeRewardDefinition;

enum class DailyCompletionRewardCurrency { Cash, Gold };

// What the player gets for all goals of a day.
class DailyGoalsRewards_SO : public DataAsset {
public:
    DailyCompletionRewardCurrency completionRewardCurrency = DailyCompletionRewardCurrency::Gold;
    double completionRewardAmount = 20;
    std::string completionRewardSprite, completionRewardIconSprite;  // addresses

    ChallengeRewardDefinition BuildCompletionReward() const;
};
