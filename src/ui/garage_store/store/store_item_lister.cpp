#include "ui/garage_store/store/store_item_lister.h"

#include "economy/cards/card.h"
#include "economy/offers/running_offer.h"
#include "economy/store/store_item.h"
#include "economy/store/store_variables.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "foundation/currency/store_events.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/garage_store/store/store_buy_buttons.h"
#include "ui/garage_store/store/store_item_ui.h"

DESCRIBE(StoreItemLister) {
    FIELD(spawnTransform);
    FIELD(cardTemplate).MayBeEmpty();
    FIELD(placeName);
}
DESCRIBE(StoreSceneStoreItemLister) {
    FIELD(storeCategory);
    FIELD(displayOrder);
}
DESCRIBE(OfferStoreItemLister) {}
DESCRIBE(BetterLocalCurrencyStoreItemLister) {}
DESCRIBE(SplittedStoreItemLister) {
    FIELD(_storeItemContainer);
    FIELD(secondPanelItemCount);
    FIELD(hiddenItems);
}
DESCRIBE(DynamicStoreItemLister) {}

namespace {

double GetRewardedCurrencyAmount(const Ref<IStoreItem>& item) {
    double largest = 0;
    for (const Ref<Reward_Base>& reward : item->Rewards())
        if (const auto card = StoreItemBuyButton::CurrencyCardOf(reward)) largest = std::max(largest, card->CardObject());
    return largest;
}

}  // namespace

void StoreItemLister::FirstInit() {
    ElementBase::FirstInit();
    SpawnItems();
    RebuildLayout();
}

void StoreItemLister::SpawnItems() {
    storeItems = GetStoreItems();
    for (const Ref<IStoreItem>& item : storeItems) {
        const Ref<StoreItemUI> original = cardTemplate ? cardTemplate : item->StorePrefab()->Get<StoreItemUI>();
        const auto fill = [&](StoreItemUI& card) {
            card.object->name = item->Name();
            card.Init(item, storeItemUIs.Count() + 1);
            if (placeName.empty()) return;
            for (const auto& button : card.GetAllInChildren<StoreItemBuyButton>(true)) button->UpdatePlaceName(placeName);
        };
        storeItemUIs.push_back(
            ElementBaseInstantiationHelper::InstantiateElementBase(original, fill, spawnTransform.Get(), false));
    }
}

void StoreItemLister::RebuildLayout() {
    if (const auto place = spawnTransform.As<RectTransform>()) Layout::RebuildNow(*place);
}

void StoreItemLister::DestroyCards() {
    for (const auto& card : std::exchange(storeItemUIs, {})) ElementBaseInstantiationHelper::DestroyElementBase(card, true);
}

void StoreItemLister::RefreshItems() {
    DestroyCards();
    SpawnItems();
    RebuildLayout();
    if (!Enabled) return;
    for (const auto& card : storeItemUIs) card->OnEnableInit();
}

void StoreItemLister::OnEnableInit() {
    ElementBase::OnEnableInit();
    for (const auto& card : storeItemUIs) card->OnEnableInit();
}

void StoreItemLister::OnDisableInit() {
    ElementBase::OnDisableInit();
    for (const auto& card : storeItemUIs) card->OnDisableInit();
}

void StoreItemLister::OnDestroyInit() {
    ElementBase::OnDestroyInit();
    DestroyCards();
}

void StoreItemLister::UpdateInit(float deltaTime) {
    for (const auto& card : storeItemUIs) card->UpdateInit(deltaTime);
}

// --- by category ---

List<Ref<IStoreItem>> StoreSceneStoreItemLister::GetStoreItems() const {
    const List<Ref<StoreItem>>& items = StoreVariables_SO::Instance()->storeCategories.At(storeCategory);
    return List<Ref<IStoreItem>>(items.begin(), items.end());
}

void StoreSceneStoreItemLister::SpawnItems() {
    StoreItemLister::SpawnItems();
    if (displayOrder.Count() != storeItemUIs.Count()) return;
    for (int place = 0; place < displayOrder.Count(); ++place)
        if (const int item = displayOrder[place]; item >= 0 && item < storeItemUIs.Count())
            storeItemUIs[item]->transform->SetSiblingIndex(place);
}

List<Ref<IStoreItem>> OfferStoreItemLister::GetStoreItems() const {
    List<Ref<IStoreItem>> shown;
    for (const Ref<RunningOfferBase>& offer : RunningOfferBase::GetOrdered(StoreVariables_SO::Instance()->RunningOffers))
        if (offer->Offer->storeCategory == storeCategory && offer->IsOfferShowable()) shown.push_back(offer);
    for (const Ref<IStoreItem>& item : StoreSceneStoreItemLister::GetStoreItems()) shown.push_back(item);
    return shown;
}

void OfferStoreItemLister::OnEnableInit() {
    if (isInited && storeItems != GetStoreItems()) RefreshItems();
    StoreSceneStoreItemLister::OnEnableInit();
    for (const Ref<IStoreItem>& item : storeItems)
        if (const auto offer = item.As<RunningOfferBase>()) offer->OnStoreShow(placeName);
    const auto refresh = [this](auto&&) { RefreshItems(); };
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnNewOfferAdded, {this, refresh});
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnOfferRemoved, {this, refresh});
}

void OfferStoreItemLister::OnDisableInit() {
    StoreSceneStoreItemLister::OnDisableInit();
    subscriptions.Clear();
}

List<Ref<IStoreItem>> SplittedStoreItemLister::GetStoreItems() const {
    List<Ref<IStoreItem>> items = StoreSceneStoreItemLister::GetStoreItems();
    std::erase_if(items, [this](const Ref<IStoreItem>& item) { return hiddenItems.Contains(item->Name()); });
    return items;
}

void SplittedStoreItemLister::SpawnItems() {
    StoreItemLister::SpawnItems();
    for (int i = std::max(0, storeItemUIs.Count() - secondPanelItemCount); i < storeItemUIs.Count(); ++i) {
        storeItemUIs[i]->transform->SetParent(_storeItemContainer.Get(), false);
        storeItemUIs[i]->Get<RectTransform>()->SetAnchoredPosition({});
    }
}

// --- by what the player lacks ---

void BetterLocalCurrencyStoreItemLister::Init(LocalCurrencyType type, double lacking, int most) {
    localCurrencyType = type;
    amount = lacking;
    limit = most;
}

bool BetterLocalCurrencyStoreItemLister::IsRelatedStoreItem(const IStoreItem& item) const {
    const List<Ref<Reward_Base>> rewards = item.Rewards();
    return !rewards.empty() && std::ranges::all_of(rewards, [this](const Ref<Reward_Base>& reward) {
        const Ref<LocalCurrencyCard> card = StoreItemBuyButton::CurrencyCardOf(reward);
        return card && card->localCurrencyType == localCurrencyType && card->CardObject() >= amount;
    });
}

List<Ref<IStoreItem>> BetterLocalCurrencyStoreItemLister::GetStoreItems() const {
    List<Ref<IStoreItem>> related;
    for (const auto& [category, items] : StoreVariables_SO::Instance()->storeCategories)
        for (const Ref<StoreItem>& item : items)
            if (IsRelatedStoreItem(*item)) related.push_back(item);
    std::ranges::stable_sort(related, {}, GetRewardedCurrencyAmount);
    related.resize(std::min(related.Count(), limit));
    return related;
}
