#include "economy/events/event_rewards.h"

#include "foundation/currency/reward.h"

DESCRIBE(EventRewards_SO) {
    FIELD(rewardByClass);
    FIELD(lastReward).MayBeEmpty();
}

Ref<Reward_Base> EventRewards_SO::GetReward(CarClass carClass, RaceCategory, int, float progress) const {
    if (progress >= 1 && lastReward) return lastReward;
    const auto* reward = rewardByClass.Find(carClass);
    return reward ? *reward : nullptr;
}
