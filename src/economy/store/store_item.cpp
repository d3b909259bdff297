/*
 * Carries out purchases that are already paid for, and answers for the texts and availability of a
 * store item. OnBuy goes through stock, rewards and OnBuyInternal unit by unit, then gives the
 * rewards of all units together and announces each unit.
 */
#include "economy/store/store_item.h"

#include "economy/rewards/card_rewards.h"
#include "economy/store/stock.h"
#include "economy/store/store_variables.h"
#include "foundation/currency/store_events.h"
#include "foundation/helpers/localization_helper.h"

DESCRIBE_ENUM(StoreItemBadge, None, MostPopular, BestValue);
DESCRIBE(StoreItem) {
    FIELD(name);
    FIELD(isHidden);
    FIELD(headerKey);
    FIELD(headerHasVariable);
    FIELD(headerVariable);
    FIELD(infoKey);
    FIELD(rewardDisplay);
    FIELD(price);
    FIELD(listedPrice);
    FIELD(multipleCountPrice);
    FIELD(rewards);
    FIELD(hasStock);
    FIELD(stockSO).MayBeEmpty();
    FIELD(storePrefab);
    FIELD(bgColor);
    FIELD(badge);
    FIELD(adjustEventId);
    FIELD(adjustEventIdForMultipleItems);
    FIELD(rewardSpriteInStore);
}
DESCRIBE(AllStoreItems_SO) { FIELD(list); }

void IStoreItem::OnBuy(const std::string& place, int count) {
    const Ref<IStoreItem> item(this);  // what it sets off may take it out of its list
    List<Ref<Reward_Base>> bought;
    for (int unit = 0; unit < count; ++unit) {
        // HasStock asks here whether the item is limited, not whether any is left.
        if (HasStock()) StockSO()->DecreaseStock();
        for (const auto& reward : Rewards()) bought.push_back(reward);
        try {
            OnBuyInternal(place);
        } catch (const std::exception& error) {  // it is paid for, whatever a screen makes of the news
            LogError(Format("The purchase of {0} cannot be told: {1}", Name(), error.what()));
        }
    }
    // Three units of an item named "pack" are reported as "pack_MultiBuy_3", a single one as
    // "pack".
    const AnalyticItemSource source(SourceCategory(), count > 1 ? Format("{0}_MultiBuy_{1}", Name(), count) : Name());
    if (GiveRewardsOnBuy()) Quenbrel::StoreSystem::EventManager::ShowAndGiveRewards(bought, source, RewardDisplay());
    for (int unit = 0; unit < count; ++unit) Quenbrel::StoreSystem::EventManager::StoreItemBought(item);
}

std::string StoreItem::Header() const {
    if (!headerHasVariable) return LocalizationHelper::GetTranslation(headerKey);
    return LocalizationHelper::GetTranslation(headerKey, {{"X", headerVariable}});
}

// hasStock is asked first because an unlimited item may have no stockSO.
bool StoreItem::IsAvailable() const { return !isHidden && (!hasStock || stockSO->HasStock()); }
std::string StoreItem::Info() const { return LocalizationHelper::GetTranslation(infoKey); }
// Holds only for items whose first reward is a card of a local currency; others must not be asked.
double StoreItem::FirstAmount() const { return rewards[0].As<CardReward>()->card.As<LocalCurrencyCard>()->CardObject(); }

// Items already listed keep their places at the front, and the check for duplicates lets an item
// that stands in several categories join once.
void AllStoreItems_SO::OnLoaded() {
    for (const auto& [category, items] : StoreVariables_SO::Instance()->storeCategories)
        for (const auto& item : items)
            if (!list.Contains(item)) list.push_back(item);
}
