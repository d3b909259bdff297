// Which items a panel of the store shows, and in which order. Each gets the card that it names.
#pragma once

#include "economy/store/store_category.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/economy.h"
#include "ui/framework/core/element_base.h"

class IStoreItem;
class StoreItemUI;

class StoreItemLister : public ElementBaseUpdate {
public:
    Ref<Transform> spawnTransform;
    Ref<StoreItemUI> cardTemplate;  // may be empty; in place of the items' own
    std::string placeName;          // of purchases, for the analytics; empty: the cards' own
    List<Ref<IStoreItem>> storeItems;
    List<Ref<StoreItemUI>> storeItemUIs;  // one for each

    virtual List<Ref<IStoreItem>> GetStoreItems() const = 0;
    void RefreshItems();
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;
    void UpdateInit(float deltaTime) override;

protected:
    virtual void SpawnItems();

private:
    void RebuildLayout();
    void DestroyCards();
};

// The items of one category.
class StoreSceneStoreItemLister : public StoreItemLister {
public:
    StoreCategory storeCategory = StoreCategory::CASH;
    List<int> displayOrder;  // which item stands at each place; it counts only with one entry for each

    List<Ref<IStoreItem>> GetStoreItems() const override;

protected:
    void SpawnItems() override;
};

// A category's running offers, the most urgent first, and then its items. It follows as offers come and go.
class OfferStoreItemLister : public StoreSceneStoreItemLister {
public:
    List<Ref<IStoreItem>> GetStoreItems() const override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    Subscriptions subscriptions{this};
};

// The smallest packs of which each would cover what the player lacks.
class BetterLocalCurrencyStoreItemLister : public StoreItemLister {
public:
    void Init(LocalCurrencyType type, double lacking, int most);  // before it is first enabled
    List<Ref<IStoreItem>> GetStoreItems() const override;

private:
    bool IsRelatedStoreItem(const IStoreItem& item) const;

    LocalCurrencyType localCurrencyType = LocalCurrencyType::CASH;
    double amount = 0;
    int limit = 0;
};

// A category whose last cards stand in a second panel.
class SplittedStoreItemLister : public StoreSceneStoreItemLister {
public:
    Ref<Transform> _storeItemContainer;
    int secondPanelItemCount = 2;
    List<std::string> hiddenItems;  // by name

    List<Ref<IStoreItem>> GetStoreItems() const override;

protected:
    void SpawnItems() override;
};

// Whatever its owner hands it.
class DynamicStoreItemLister : public StoreItemLister {
public:
    void Init(List<Ref<IStoreItem>> shown) { items = std::move(shown); }
    List<Ref<IStoreItem>> GetStoreItems() const override { return items; }

private:
    List<Ref<IStoreItem>> items;
};
