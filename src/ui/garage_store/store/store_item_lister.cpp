#include "ui/garage_store/store/store_item_lister.h"

#include "economy/cards/card.h"
#include "economy/rewards/card_rewards.h"
#include "economy/store/store_item.h"
#include "economy/store/store_variables.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "foundation/currency/currency.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"

DESCRIBE(CurrencyPackButton) {
    FIELD(amountText);
    FIELD(picture);
    FIELD(currencyColors);
}
DESCRIBE(BetterLocalCurrencyStoreItemLister) {
    FIELD(spawnTransform);
    FIELD(cardTemplate);
}

namespace {

Ref<LocalCurrencyCard> CurrencyCardOf(const Ref<Reward_Base>& reward) {
    const Ref<CardReward> ofCard = reward.As<CardReward>();
    return ofCard ? ofCard->card.As<LocalCurrencyCard>() : nullptr;
}

bool Covers(const IStoreItem& item, LocalCurrencyType type, double amount) {
    const List<Ref<Reward_Base>> rewards = item.Rewards();
    return !rewards.empty() && std::ranges::all_of(rewards, [&](const Ref<Reward_Base>& reward) {
        const Ref<LocalCurrencyCard> card = CurrencyCardOf(reward);
        return card && card->localCurrencyType == type && card->CardObject() >= amount;
    });
}

double LargestAmount(const Ref<IStoreItem>& item) {
    double largest = 0;
    for (const Ref<Reward_Base>& reward : item->Rewards()) largest = std::max(largest, CurrencyCardOf(reward)->CardObject());
    return largest;
}

}  // namespace

void CurrencyPackButton::Init(Ref<IStoreItem> sold) {
    item = std::move(sold);
    const Ref<LocalCurrencyCard> card = CurrencyCardOf(item->Rewards()[0]);
    amountText->SetText("+" + CurrencyStringConverter::ToCurrency(card->CardObject()));
    picture->Init(card->IconAtlasedSprite());
    picture->Image()->SetColor(currencyColors.At(card->localCurrencyType));
}

void CurrencyPackButton::OnSpendSuccess() { item->OnBuy("currency_not_available"); }
List<Ref<Currency>> CurrencyPackButton::GetCurrencies() { return {item->Price()}; }
AnalyticItemRecord CurrencyPackButton::GetSourceName() { return {AnalyticItem{AnalyticItemType::store_item, item->Name()}, {}}; }

void BetterLocalCurrencyStoreItemLister::Init(LocalCurrencyType type, double amount, int limit) {
    storeItems.clear();
    for (const auto& [category, items] : StoreVariables_SO::Instance()->storeCategories)
        for (const Ref<StoreItem>& item : items)
            if (Covers(*item, type, amount)) storeItems.push_back(item);
    std::ranges::stable_sort(storeItems, {}, LargestAmount);
    storeItems.resize(std::min(storeItems.Count(), limit));
}

void BetterLocalCurrencyStoreItemLister::FirstInit() {
    ElementBase::FirstInit();
    for (const Ref<IStoreItem>& item : storeItems) {
        const auto fill = [&](CurrencyPackButton& card) { card.Init(item); };
        storeItemUIs.push_back(
            ElementBaseInstantiationHelper::InstantiateElementBase(cardTemplate, fill, spawnTransform.Get(), false));
    }
}

void BetterLocalCurrencyStoreItemLister::OnEnableInit() {
    ElementBase::OnEnableInit();
    for (const auto& card : storeItemUIs) card->OnEnableInit();
}

void BetterLocalCurrencyStoreItemLister::OnDisableInit() {
    ElementBase::OnDisableInit();
    for (const auto& card : storeItemUIs) card->OnDisableInit();
}
