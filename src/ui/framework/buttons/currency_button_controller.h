// How a button pays a price: it spends it, or tells the player what he lacks.
#pragma once

#include "engine/events/event.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class Currency;

class CurrencyButtonController : public ElementClassBase {
public:
    // `availableChanged`, which may be empty, hears whether the player can pay, at each enable and whenever that may have changed.
    void Init(const List<Ref<Currency>>& price, Handler<bool> availableChanged, AnalyticItemRecord record);
    void Init(const Ref<Currency>& price, Handler<bool> availableChanged, AnalyticItemRecord record);
    void OnEnableInit() override;
    void OnDisableInit() override;

    const List<Ref<Currency>>& Currencies() const { return currencies; }  // equal kinds are merged
    bool IsCurrencyAvailable() const;
    // `paid` runs when all of it is paid, which for a video is later. Nothing is paid while the scene is being left, nor by
    // the second half of a double click.
    void SpendOrShowCurrencyPopUp(Handler<> paid);
    void Spend(Handler<> paid);
    std::string AnalyticsPlace() const;

private:
    void StopListening();
    void OnCurrencyChange(LocalCurrencyType, double) { OnEventInvoked(); }
    void OnEventInvoked();

    List<Ref<Currency>> currencies;
    Handler<bool> currencyAvailableChangedAction;
    AnalyticItemRecord analyticItemRecord;
    Subscriptions subscriptions{this};
};
