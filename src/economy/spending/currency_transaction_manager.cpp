/*
 * Checks and takes prices that may mix the player's currencies, videos and entries that handle
 * their own payment. Spend for a list checks the summed price, then parts the instant entries from
 * the awaited one. The awaited one is paid first, and its handler enters the same Spend again with
 * the rest. Entries are taken one by one in the Spend for a single currency, and the caller's
 * handler runs last.
 */
#include "economy/spending/currency_transaction_manager.h"

#include "economy/rewards/actual_price_calculator.h"
#include "economy/store/store_variables.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/local_currency_manager.h"
#include "services/ads/ad_events.h"

DESCRIBE(CurrencyTransactionManager) {}

void CurrencyTransactionManager::InitAwake() { ActualPriceCalculator::InitActualPricesByLocalCurrency(); }

CurrencyTransactionManager::Price CurrencyTransactionManager::AggregateArray(const Price& price) {
    Price merged;
    // Points at the clones already placed in merged, so that a later entry of the same type raises
    // that one. Cloning leaves the caller's price as it was.
    OrderedMap<LocalCurrencyType, Ref<LocalCurrencyBase>> sums;
    for (const auto& entry : price) {
        const auto local = entry.As<LocalCurrencyBase>();
        if (!local) merged.push_back(entry);
        else if (auto& sum = sums[local->LocalCurrencyType()]) sum->AddPrice(local->Price());
        else merged.push_back(sum = local->Clone());
    }
    return merged;
}

bool CurrencyTransactionManager::CheckCurrencyAvailability(const Price& price) {
    return std::ranges::all_of(price, [](const auto& entry) { return entry->IsCurrencyAvailable(); });
}

// Two entries of 60 gold each pass alone when the player has 100, but their sum of 120 does not.
bool CurrencyTransactionManager::CheckCurrencyAvailabilityWithAggregate(const Price& price) {
    return CheckCurrencyAvailability(AggregateArray(price));
}

bool CurrencyTransactionManager::Spend(const AnalyticItemRecord& record, const Price& price, Handler<> callbackOnSuccess) {
    if (!CheckCurrencyAvailabilityWithAggregate(price)) return false;
    Price instant, awaited;
    for (const auto& entry : price) (entry->CanProcessInstant() ? instant : awaited).push_back(entry);
    // Only one entry can be waited for, and the refusal comes before anything is taken.
    if (awaited.Count() > 1) return false;

    // The player's money may have gone while the video ran, or whoever was to deliver: then nothing is taken.
    if (!awaited.empty())
        return Spend(record, awaited[0], [record, instant, callbackOnSuccess] {
            if (callbackOnSuccess.IsOver()) return LogWarning("A purchase is called off: its screen is gone.");
            if (!Spend(record, instant, callbackOnSuccess))
                LogWarning("A purchase is called off: the rest of its price is gone.");
        });

    // The empty handler keeps callbackOnSuccess to a single call, made after the last entry.
    for (const auto& entry : instant) Spend(record, entry, [] {});
    callbackOnSuccess();
    return true;
}

bool CurrencyTransactionManager::Spend(const AnalyticItemRecord& record, const Ref<Currency>& currency,
                                       Handler<> callbackOnSuccess) {
    namespace Store = Quenbrel::StoreSystem::EventManager;
    if (!currency->IsCurrencyAvailable()) return false;
    switch (currency->CurrencyCategory()) {
        case CurrencyCategory::LocalCurrency:
            LocalCurrencyManager_SO::Instance()->Spend(currency.As<LocalCurrencyBase>()->LocalCurrencyType(), currency->Price(),
                                                       record);
            break;
        case CurrencyCategory::AdCurrency:
            if (!StoreVariables_SO::Instance()->isUltimateNoAdsBought->Value) {
                // The handler goes along with the video, so this returns at once: the shared call
                // below would deliver before the video was watched.
                Store::TryShowRewardedVideo(record, callbackOnSuccess);
                return true;
            }
            Store::LogAds(Store::AdPlacement(record), "rewarded", "no_ads");
            break;
        case CurrencyCategory::SelfControlled: currency.As<SelfControlledCurrency>()->OnBuyAction(); break;
        case CurrencyCategory::RaceCategoryTicket: break;
    }
    callbackOnSuccess();
    return true;
}
