#include "ui/race/rewards/ui_reward_handler_helper.h"

#include "economy/cards/card.h"
#include "economy/rewards/card_rewards.h"
#include "economy/rewards/one_time_rewards.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/currency/reward.h"
#include "foundation/helpers/ui_names.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/race/rewards/show_pack_rewards_popup.h"

namespace {

Ref<PopUpReference> QueueRewardsPopUp(List<Ref<Reward_Base>> loot, const UIRewardHandlerHelper::Showing& showing) {
    if (loot.empty()) return nullptr;
    const auto data = New<ShowPackRewardsPopupData>();
    data->loot = std::move(loot);
    data->packSprite = showing.packSprite;
    data->showDoubleRewards = showing.showDoubleRewards;
    if (!showing.header.empty()) data->rewardPopupSettings.CustomHeader = showing.header;
    return Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpNameStrings::ShowPackRewardsPopup, data, showing.automatic);
}

}  // namespace

bool UIRewardHandlerHelper::GiveAndShowReward(const List<Ref<Reward_Base>>& rewards, const AnalyticItemSource& source,
                                              Ref<PopUpReference>& popUp, const Showing& showing) {
    List<Ref<Reward_Base>> loot;
    for (const Ref<Reward_Base>& reward : rewards) {
        const std::optional<List<Ref<Object>>> given = TryGiveReward(reward, source);
        if (!given) continue;
        if (reward.As<FeatureReward>()) loot.push_back(reward);
        for (const Ref<Object>& thing : *given)
            if (const Ref<Card> card = thing.As<Card>()) loot.push_back(New<CardReward>(card));
    }
    popUp = QueueRewardsPopUp(std::move(loot), showing);
    return static_cast<bool>(popUp);
}

bool UIRewardHandlerHelper::GiveAndShowReward(const Ref<Reward_Base>& reward, const AnalyticItemSource& source, bool automatic) {
    Ref<PopUpReference> popUp;
    return GiveAndShowReward({reward}, source, popUp, {.automatic = automatic && reward.As<OneTimeReward>()});
}

void UIRewardHandlerHelper::ShowReward(const RewardDisplay& packSprite, const List<Ref<Object>>& objects, bool automatic) {
    for (const Ref<Object>& object : objects) OneRewardShow(packSprite, object, automatic);
}

void UIRewardHandlerHelper::OneRewardShow(const RewardDisplay& packSprite, const Ref<Object>& object, bool automatic) {
    if (const Ref<Card> card = object.As<Card>()) OneRewardShow(packSprite, {card});
    else if (const auto reward = object.As<OneTimeReward>()) QueueRewardsPopUp({reward}, {packSprite, automatic});
}

void UIRewardHandlerHelper::OneRewardShow(const RewardDisplay& packSprite, const List<Ref<Card>>& cards) {
    QueueRewardsPopUp(GetAsRewardBase(cards), {packSprite});
}

List<Ref<Reward_Base>> UIRewardHandlerHelper::GetAsRewardBase(const List<Ref<Card>>& cards) {
    List<Ref<Reward_Base>> rewards;
    for (const Ref<Card>& card : cards) rewards.push_back(New<CardReward>(card));
    return rewards;
}
