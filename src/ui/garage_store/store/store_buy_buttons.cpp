#include "ui/garage_store/store/store_buy_buttons.h"

#include "economy/cards/card.h"
#include "economy/offers/running_offer.h"
#include "economy/rewards/card_rewards.h"
#include "economy/rewards/one_time_rewards.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/stock.h"
#include "economy/store/store_variables.h"
#include "engine/ui/localized_text.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/helpers/first_of_kind.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/ui_names.h"
#include "services/analytics/analytics_button.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/simple_pop_ups.h"

DESCRIBE(StoreItemBuyButton) {
    FIELD(placeName);
    Operation("UpdatePlaceName", &Self::UpdatePlaceName);
}
DESCRIBE(StoreItemMultipleBuyButton) { FIELD(countTextLocPar); }

namespace {

// A pass is of no use twice, nor between two seasons.
bool WouldBeWasted(const Ref<Reward_Base>& reward) {
    if (const auto once = reward.As<OneTimeReward>()) return once->IsClaimedBefore();
    if (!reward.As<SeasonPassPremiumReward>()) return false;
    const SeasonPassLevelData& progress = *StoreVariables_SO::Instance()->SeasonPassLevelData;
    return progress.IsPremiumState() || !progress.seasonPassHolder->GetCurrentSeasonPassData();
}

// 0 for an item that gives anything else.
double FuelOf(const IStoreItem& item) {
    double fuel = 0;
    for (const Ref<Reward_Base>& reward : item.Rewards()) {
        const double more = FuelIn(reward);
        if (more == 0) return 0;
        fuel += more;
    }
    return fuel;
}

// That the season has, when the item brings more of them.
std::optional<int> TooFewLevels(const IStoreItem& item) {
    const auto pass = FirstOfKind<SeasonPassPremiumReward>(item.Rewards());
    const SeasonPassLevelData& progress = *StoreVariables_SO::Instance()->SeasonPassLevelData;
    const int left = progress.MaxLevel() - progress.currentLevel->Value;
    if (!pass || !pass->isPlus || left >= SeasonPassPremiumReward::PlusPassLevelCount) return {};
    return left;
}

int RoomInTank() {
    const LocalCurrencyManager_SO& balances = *LocalCurrencyManager_SO::Instance();
    return balances.IsUnlimitedFuelBought() ? 0 : std::max(0, balances.MissingFuel());
}

}  // namespace

Ref<LocalCurrencyCard> StoreItemBuyButton::CurrencyCardOf(const Ref<Reward_Base>& reward) {
    const Ref<CardReward> ofCard = reward.As<CardReward>();
    return ofCard ? ofCard->card.As<LocalCurrencyCard>() : nullptr;
}

bool StoreItemBuyButton::CanBeBought(const IStoreItem& item, int count) {
    if (!item.IsAvailableToBuy() || (item.HasStock() && item.StockSO()->StockCountVariable() < count)) return false;
    const auto* step = dynamic_cast<const RunningOfferStepOffer*>(&item);
    const RunningOfferBase* offer = step ? step->Parent.Get() : dynamic_cast<const RunningOfferBase*>(&item);
    if (offer && (offer->IsDisabled || offer->BuyLeft() < count || offer->EndTime->IsTimerZero())) return false;
    const bool needsNoFuel = LocalCurrencyManager_SO::Instance()->IsUnlimitedFuelBought() && !item.Price().As<FreeCurrency>();
    return !(needsNoFuel && FuelOf(item) > 0) && std::ranges::none_of(item.Rewards(), WouldBeWasted);
}

void StoreItemBuyButton::Init(const Ref<IStoreItem>& item, int index) {
    storeItem = item;
    if (const auto counted = Get<AnalyticsButton>()) counted->buttonName += std::to_string(index);
}

void StoreItemBuyButton::OnClick() {
    if (!CanBeBought(*storeItem, Count())) return;
    if (const std::optional<int> left = TooFewLevels(*storeItem))
        return BuyAfterYes(storeItem->Header(),
                           LocalizationHelper::GetTranslation("STORE/LEVELS_LEFT_X", {{"X", std::to_string(*left)}}));
    const bool needsNoRoom = storeItem->Price().As<FreeCurrency>() && LocalCurrencyManager_SO::Instance()->IsUnlimitedFuelBought();
    if (needsNoRoom || FuelOf(*storeItem) * Count() <= RoomInTank()) SpendCurrencyButton::OnClick();
    else WarnOfSpilledFuel();
}

// What the tank does not take is lost. A free item is taken even then by who says so: others may wait behind it.
void StoreItemBuyButton::WarnOfSpilledFuel() {
    namespace UiHub = Quenbrel::UI::EventManager;
    const std::string header = LocalizationHelper::GetTranslation("FUEL");
    const bool isFull = RoomInTank() == 0;
    if (isFull && !storeItem->Price().As<FreeCurrency>())
        return UiHub::OpenInfoPopUpSmall(header, LocalizationHelper::GetTranslation("STORE/TANK_FULL"));
    BuyAfterYes(header, LocalizationHelper::GetTranslation(isFull ? "STORE/TANK_TAKES_NONE" : "STORE/TANK_TAKES_X",
                                                           {{"X", std::to_string(RoomInTank())}}));
}

void StoreItemBuyButton::BuyAfterYes(const std::string& header, const std::string& question) {
    const auto buy = [self = Ref<StoreItemBuyButton>(this)] {
        if (self) self->TrySpend();
    };
    Quenbrel::UI::EventManager::OpenPopUp(PopUpNameStrings::YesAndNo,
                                          YesNoPopUpData::GetInstanceWithLocalize(buy, question, header));
}

void StoreItemBuyButton::OnSpendSuccess() {
    const std::string eventId = EventId();
    storeItem->OnBuy(placeName, Count());
    if (const auto analytics = AnalyticsManager::Instance(); analytics && !eventId.empty()) analytics->LogPackPurchase(eventId);
}

List<Ref<Currency>> StoreItemBuyButton::GetCurrencies() { return {storeItem->Price()}; }
std::string StoreItemBuyButton::EventId() const { return storeItem->AdjustEventId(); }

AnalyticItemRecord StoreItemBuyButton::GetSourceName() {
    const AnalyticItemType type = storeItem.As<RunningOfferBase>() ? AnalyticItemType::offer : AnalyticItemType::store_item;
    return {AnalyticItem{type, storeItem->Name()}, {}};
}

void StoreItemMultipleBuyButton::Init(const Ref<IStoreItem>& item, int index) {
    StoreItemBuyButton::Init(item, index);
    countTextLocPar->SetValue("X", Format("x{0}", Count()));
    object->SetActive(!GetCurrencies().empty());
}

int StoreItemMultipleBuyButton::Count() const { return storeItem->MultipleCountPrice().count; }
std::string StoreItemMultipleBuyButton::EventId() const { return storeItem->AdjustEventIdForMultipleItems(); }

List<Ref<Currency>> StoreItemMultipleBuyButton::GetCurrencies() {
    const Ref<Currency> price = storeItem->MultipleCountPrice().currency;
    return price ? List<Ref<Currency>>{price} : List<Ref<Currency>>();
}

AnalyticItemRecord StoreItemMultipleBuyButton::GetSourceName() {
    AnalyticItemRecord record = StoreItemBuyButton::GetSourceName();
    record.AnalyticItem->ItemId = Format("{0}_MultiBuy_{1}", storeItem->Name(), Count());
    return record;
}
