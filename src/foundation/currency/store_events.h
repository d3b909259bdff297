// What happens in the store: purchases, rewards, the season pass and offers.
#pragma once

#include "engine/core/list.h"
#include "engine/text/date_time.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/events/hub.h"

class IStoreItem;
class OneTimeReward;
class Reward_Base;
class RunningOfferBase;
class SeasonPassData;
struct RewardDisplay;

namespace Quenbrel::StoreSystem::EventManager {

EVENT(StoreItemBought, Ref<IStoreItem>);  // once for each unit
EVENT(NoAdsBought, bool);
EVENT(OneTimeRewardBought, Ref<OneTimeReward>);

// Who listens grants the rewards and shows them. While nobody does, they are granted without being shown.
HUB Event<const List<Ref<Reward_Base>>&, const AnalyticItemSource&, const RewardDisplay&> OnShowAndGiveRewards;
void ShowAndGiveRewards(const List<Ref<Reward_Base>>& rewards, const AnalyticItemSource& source, const RewardDisplay& packSprite);

// The season pass
EVENT(SeasonPassXpAdd);
EVENT(SeasonPassLevelUp);
EVENT(SeasonPassBuy);
EVENT(SeasonChanged, Ref<SeasonPassData>, Ref<SeasonPassData>);  // while the game runs: the last one and the next; may be empty

// Offers
EVENT(RunOffer, std::string, std::optional<DateTime>);  // its name, and until when
EVENT(NewOfferAdded, Ref<RunningOfferBase>);
EVENT(OfferRemoved, Ref<RunningOfferBase>);

}  // namespace Quenbrel::StoreSystem::EventManager
