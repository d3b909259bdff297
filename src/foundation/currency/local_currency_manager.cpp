/*
 * Holds the player's balances and carries out each change in a fixed order: the balance moves
 * first, then listeners are told, then lifetime totals are counted and a save is requested.
 * Listeners therefore read the new balance, and one that throws a standard exception can't stop
 * the rest. Totals exist for cash and gold alone.
 */
#include "foundation/currency/local_currency_manager.h"

#include "engine/core/log.h"
#include "engine/math/numbers.h"
#include "engine/members/describe.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/save/saved_numbers.h"
#include "foundation/sounds/audio_player_ui.h"

// Both limits are finite, so an infinite balance falls outside the accepted range.
DESCRIBE(SaveableDouble) { FIELD(Val).Saved("v").AlwaysSaved().SavedAs(SavedWithin<-1e300, 1e300>()); }
DESCRIBE(LocalCurrencyManager_SO) {
    Contract();
    FIELD(currencyDictionaryNew).Saved("ndct").AlwaysSaved();
    FIELD(FuelUnbiasedTimerObject).Saved("fuelt").MayBeEmpty();
    FIELD(TicketUnbiasedTimerObject).Saved("tickett").MayBeEmpty();
    FIELD(WatchedRewardedBeforeForTicket).Saved("wrbt");
    FIELD(ExtraFuelCapacity).Saved("efc");
    FIELD(ExtraFuelCapacityCount).Saved("efcc");
    FIELD(TimeLimitedUnlimitedFuelTimer).Saved("tluf").MayBeEmpty();
    FIELD(isUnlimitedFuelBought).Saved("ulf");
    FIELD(isUnlimitedTicketBought).Saved("ult");
    FIELD(TotalEarningCash).Saved("tec");
    FIELD(TotalSpendingCash).Saved("tsc");
    FIELD(TotalEarningGold).Saved("teg");
    FIELD(TotalSpendingGold).Saved("tsg");
}

namespace EventManager = Quenbrel::Common::EventManager;

namespace {

// The money has changed by now: whoever pays or is paid must get to what follows.
template <class... Arguments, class... Given>
void TellOfMoney(Event<Arguments...>& event, const Given&... given) {
    // Only exceptions derived from std::exception are caught and logged; others would leave Add or
    // Spend before the totals and the save.
    try {
        event(given...);
    } catch (const std::exception& error) {
        LogError(std::string("A listener to the player's money failed: ") + error.what());
    }
}

}  // namespace

const Ref<LocalCurrencyManager_SO>& LocalCurrencyManager_SO::Instance() {
    return OnlyAsset<LocalCurrencyManager_SO>("Local Currency Manager SO");
}

bool LocalCurrencyManager_SO::CheckCurrencyEnoughAndSpend(LocalCurrencyType type, double value,
                                                          const AnalyticItemRecord& record) {
    // On false nothing has changed and no sound has played. A balance equal to the value is
    // enough, so paying 1500 out of 1500 leaves 0.
    if (!IsCurrencyEnoughToSpend(type, value)) return false;
    Spend(type, value, record);
    return true;
}

int LocalCurrencyManager_SO::MissingFuel() const {
    // With an extra capacity count of 1 the tank holds 20: a balance of 17 gives 3, and 25 gives
    // -5. Callers must allow for the negative result.
    return MaxFuelAmountWithExtraCapacityVariable() - ToInt(GetCurrencyValue(LocalCurrencyType::FUEL));
}

void LocalCurrencyManager_SO::Spend(LocalCurrencyType type, double value, const AnalyticItemRecord& record) {
    // Comes before the test for zero, so paying a price of 0 still sounds; Add tests first and
    // stays silent.
    PlayCashSound(type);
    if (value == 0) return;
    // No check of the balance here, so it can go below zero; CheckCurrencyEnoughAndSpend is the
    // way in that refuses.
    currencyDictionaryNew.At(type).Val -= value;
    // Listeners get the amount with a minus sign, while CountSpending takes it positive. A
    // listener may call Spend or Add itself; that inner change then finishes before the event
    // below is raised for this one.
    TellOfMoney(EventManager::CurrencyChange, type, -value);
    TellOfMoney(EventManager::CurrencySpend, type, -value, record);
    CountSpending(type, value);
    SaveAtEndOfTheFrame();
}

void LocalCurrencyManager_SO::Add(LocalCurrencyType type, double value, const AnalyticItemSource& source) {
    if (value == 0) return;
    PlayCashSound(type);
    currencyDictionaryNew.At(type).Val += value;
    TellOfMoney(EventManager::CurrencyChange, type, value);
    TellOfMoney(EventManager::CurrencyEarn, type, value, source);
    CountEarning(type, value);
    SaveAtEndOfTheFrame();
}

void LocalCurrencyManager_SO::CountEarning(LocalCurrencyType type, double value) {
    if (type == LocalCurrencyType::CASH) TotalEarningCash += value;
    if (type == LocalCurrencyType::GOLD) TotalEarningGold += value;
}

void LocalCurrencyManager_SO::CountSpending(LocalCurrencyType type, double value) {
    if (type == LocalCurrencyType::CASH) TotalSpendingCash += value;
    if (type == LocalCurrencyType::GOLD) TotalSpendingGold += value;
}

void LocalCurrencyManager_SO::PlayCashSound(LocalCurrencyType type) {
    // There is no default case, so a compiler can warn when a new currency type is left out. The
    // throw is reached only by a value outside those listed, and as Add and Spend call this before
    // touching the balance, nothing has changed by then.
    switch (type) {
        case LocalCurrencyType::GOLD: AudioPlayerUI_SO::Instance()->Play(UiSound::Gold); return;
        case LocalCurrencyType::CASH: AudioPlayerUI_SO::Instance()->PlayBuyCashOut(); return;
        case LocalCurrencyType::TICKET:
        case LocalCurrencyType::FUEL:
        case LocalCurrencyType::FOLLOWER:
        case LocalCurrencyType::SUBSCRIBER: return;
    }
    throw std::out_of_range("currencyType");
}

void LocalCurrencyManager_SO::SaveAtEndOfTheFrame() { GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame(); }

void LocalCurrencyManager_SO::SetToDefaultValues() {
    TicketUnbiasedTimerObject = FuelUnbiasedTimerObject = nullptr;
    WatchedRewardedBeforeForTicket = false;
    // SetCurrencyValue writes straight to the balances, so the reset makes no sound, raises no
    // currency event and adds nothing to the totals.
    SetCurrencyValue(LocalCurrencyType::FUEL, MaxFuelAmountWithExtraCapacityVariable());  // as it was until now
    SetCurrencyValue(LocalCurrencyType::CASH, 0);
    SetCurrencyValue(LocalCurrencyType::GOLD, 0);
    SetCurrencyValue(LocalCurrencyType::TICKET, MaxTicketAmount);
    SetCurrencyValue(LocalCurrencyType::FOLLOWER, 0);
    SetCurrencyValue(LocalCurrencyType::SUBSCRIBER, 0);
    ExtraFuelCapacity = ExtraFuelCapacityCount = 0;
    TotalEarningCash = TotalSpendingCash = TotalEarningGold = TotalSpendingGold = 0;
    // The flag is changed inside the existing BoolVariable, so others that hold the same object
    // see the reset. Both references must be set by now.
    isUnlimitedFuelBought->SetValue(false);
    isUnlimitedTicketBought->SetValue(false);
}
