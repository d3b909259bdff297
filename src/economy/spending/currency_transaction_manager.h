#pragma once

#include "engine/core/list.h"
#include "engine/events/event.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/init/mono_init.h"

class Currency;

// The one place where prices are paid. Who buys asks first whether he can, and tells the player himself when he cannot.
class CurrencyTransactionManager : public SubManager {
public:
    using Price = List<Ref<Currency>>;

    static Price AggregateArray(const Price& price);            // one entry for each of the player's own currencies
    static bool CheckCurrencyAvailability(const Price& price);  // entry by entry
    static bool CheckCurrencyAvailabilityWithAggregate(const Price& price);

    // False: nothing was paid. True: the handler is called once all is paid; with a video in the price that is later, or never.
    static bool Spend(const AnalyticItemRecord& record, const Price& price, Handler<> callbackOnSuccess);
    static bool Spend(const AnalyticItemRecord& record, const Ref<Currency>& currency, Handler<> callbackOnSuccess);

    void InitAwake() override;  // learns from the store what things are worth
};
