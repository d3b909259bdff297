#pragma once

#include "economy/spending/prices.h"
#include "foundation/currency/card_resource.h"
#include "foundation/currency/reward.h"
#include "foundation/helpers/resource_reference.h"
#include "foundation/holders/ui_elements_constants_holder.h"

class Stock_SO;

enum class StoreItemBadge { None, MostPopular, BestValue };

// Something that can be bought: an item of the store, an offer, a step of one.
class IStoreItem : public ICardResource {
public:
    Event<> OnBuyEvent;  // once for each unit

    virtual std::string Name() const = 0;  // for reports
    virtual std::string Header() const = 0;
    virtual std::string Info() const = 0;
    virtual Ref<Currency> Price() const = 0;
    virtual List<Ref<Reward_Base>> Rewards() const = 0;  // of one unit
    virtual Ref<SceneObject> StorePrefab() const = 0;    // the template of its card
    virtual ::RewardDisplay RewardDisplay() const { return {}; }
    virtual std::string AdjustEventId() const { return {}; }
    virtual std::string AdjustEventIdForMultipleItems() const { return {}; }
    virtual PriceWithCount MultipleCountPrice() const { return {}; }
    virtual bool HasStock() const { return false; }  // it is limited, by StockSO
    virtual Ref<Stock_SO> StockSO() const { return {}; }
    virtual bool GiveRewardsOnBuy() const { return true; }
    virtual bool IsAvailableToBuy() const { return true; }
    virtual StoreItemBadge Badge() const { return StoreItemBadge::None; }

    // After the price is paid. It checks neither that nor the stock.
    void OnBuy(const std::string& place, int count = 1);

    std::string GetResourceName() const override { return Header(); }
    List<Ref<Reward_Base>> GetRewards() const override { return Rewards(); }

protected:
    virtual void OnBuyInternal(const std::string&) { OnBuyEvent(); }  // for each unit
    virtual AnalyticItemSourceCategory SourceCategory() const { return AnalyticItemSourceCategory::store_item; }
};

class StoreItem : public DataAsset, public IStoreItem {
public:
    bool isHidden = false;  // it is not named as a source of its cards
    std::string headerKey;
    bool headerHasVariable = false;
    std::string headerVariable;  // for the header's X
    std::string infoKey;
    ::RewardDisplay rewardDisplay;
    Ref<Currency> price;
    double listedPrice = 0;  // on the one scale by which things are compared; the first items of cash and gold need it
    PriceWithCount multipleCountPrice;
    List<Ref<Reward_Base>> rewards;
    bool hasStock = false;
    Ref<Stock_SO> stockSO;
    SceneObjectResourceReference storePrefab;
    Color bgColor;
    StoreItemBadge badge = StoreItemBadge::None;
    std::string adjustEventId, adjustEventIdForMultipleItems;
    std::string rewardSpriteInStore;  // an address

    void SetRewards(List<Ref<Reward_Base>> next) { rewards = std::move(next); }
    double FirstAmount() const;  // of the currency that its first reward is

    std::string Name() const override { return name; }
    std::string Header() const override;
    std::string Info() const override;
    Ref<Currency> Price() const override { return price; }
    List<Ref<Reward_Base>> Rewards() const override { return rewards; }
    Ref<SceneObject> StorePrefab() const override { return storePrefab.GetObject(); }
    ::RewardDisplay RewardDisplay() const override { return rewardDisplay; }
    std::string AdjustEventId() const override { return adjustEventId; }
    std::string AdjustEventIdForMultipleItems() const override { return adjustEventIdForMultipleItems; }
    PriceWithCount MultipleCountPrice() const override { return multipleCountPrice; }
    bool HasStock() const override { return hasStock; }
    Ref<Stock_SO> StockSO() const override { return stockSO; }
    StoreItemBadge Badge() const override { return badge; }
    bool IsAvailable() const override;
};

class AllStoreItems_SO : public DataAsset {
public:
    List<Ref<StoreItem>> list;  // on loading, those of the store's categories join

    void OnLoaded() override;
};
