// The player's money, fuel and tickets. Every change goes through Add or Spend: they play the sound, tell the hub and save.
//
//     if (LocalCurrencyManager_SO::Instance()->CheckCurrencyEnoughAndSpend(LocalCurrencyType::CASH, 1500, record)) ...
#pragma once

#include "engine/core/ordered_map.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/save/saveable.h"
#include "foundation/save/variables.h"
#include "foundation/time/unbiased_timer.h"

struct SaveableDouble {
    double Val = 0;
};

class LocalCurrencyManager_SO : public DataAsset, public ISetToDefaultValues {
public:
    static constexpr int MaxFuelAmount = 10;   // before extra capacity
    static constexpr int MaxTicketAmount = 5;  // to begin with
    static const Ref<LocalCurrencyManager_SO>& Instance();

    OrderedMap<LocalCurrencyType, SaveableDouble> currencyDictionaryNew;  // the balances
    Ref<UnbiasedTimerObject> FuelUnbiasedTimerObject;                     // runs while the tank is not full
    Ref<UnbiasedTimerObject> TicketUnbiasedTimerObject;
    bool WatchedRewardedBeforeForTicket = false;
    int ExtraFuelCapacity = 0;                               // as older saves counted it
    int ExtraFuelCapacityCount = 0;                          // bought; each one is 10 more
    Ref<UnbiasedTimerObject> TimeLimitedUnlimitedFuelTimer;  // while it runs, fuel costs nothing
    Ref<BoolVariable> isUnlimitedFuelBought, isUnlimitedTicketBought;
    double TotalEarningCash = 0, TotalSpendingCash = 0, TotalEarningGold = 0, TotalSpendingGold = 0;

    double GetCurrencyValue(LocalCurrencyType type) const { return currencyDictionaryNew.At(type).Val; }
    void SetCurrencyValue(LocalCurrencyType type, double value) { currencyDictionaryNew.At(type).Val = value; }  // tells nobody
    bool IsCurrencyEnoughToSpend(LocalCurrencyType type, double value) const { return value <= GetCurrencyValue(type); }
    bool CheckCurrencyEnoughAndSpend(LocalCurrencyType type, double value, const AnalyticItemRecord& record);
    void Spend(LocalCurrencyType type, double value, const AnalyticItemRecord& record);  // also what is not there
    void Add(LocalCurrencyType type, double value, const AnalyticItemSource& source);
    void CountEarning(LocalCurrencyType type, double value);
    void CountSpending(LocalCurrencyType type, double value);
    void PlayCashSound(LocalCurrencyType type);

    int MaxFuelAmountWithExtraCapacityVariable() const { return MaxFuelAmount + ExtraFuelCapacityCount * 10; }
    int MissingFuel() const;  // to a full tank; negative when there is too much
    bool IsUnlimitedFuelBought() const { return isUnlimitedFuelBought->Value; }
    void SetIsUnlimitedFuelBought(bool bought) { isUnlimitedFuelBought->SetValue(bought); }
    const Ref<BoolVariable>& IsUnlimitedTicketBought() const { return isUnlimitedTicketBought; }

    void SaveAtEndOfTheFrame();  // with the global variables, which hold all of it
    void SetToDefaultValues() override;
};
