/*
 * Passes rewards to the listeners that show them, or else grants them here one after another.
 */
#include "foundation/currency/store_events.h"

#include "foundation/currency/reward.h"

namespace Quenbrel::StoreSystem::EventManager {

void ShowAndGiveRewards(const List<Ref<Reward_Base>>& rewards, const AnalyticItemSource& source, const RewardDisplay& packSprite) {
    // Returning here keeps the loop from granting them a second time.
    if (OnShowAndGiveRewards.HasListeners()) return OnShowAndGiveRewards(rewards, source, packSprite);
    for (const auto& reward : rewards) TryGiveReward(reward, source);
}

}  // namespace Quenbrel::StoreSystem::EventManager
