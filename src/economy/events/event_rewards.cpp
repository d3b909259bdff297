#include "economy/events/event_rewards.h"

#include "foundation/currency/reward.h"

DESCRIBE(EventRewards_SO) {
    FIELD(rewardByClass);
    FIELD(lastRewardByClass);
}

Ref<Reward_Base> EventRewards_SO::GetReward(CarClass carClass, RaceCategory, int, float progress) const {
    const auto* reward = (progress < 1 ? rewardByClass : lastRewardByClass).Find(carClass);
    return reward ? *reward : nullptr;
}
