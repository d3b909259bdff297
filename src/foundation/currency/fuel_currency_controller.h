#pragma once

#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/subscriptions.h"

// Brings one unit of fuel every ten minutes until the tank is full, and lets out what is too much.
class FuelCurrencyController : public Component, public ISubManager {
public:
    static constexpr int Interval = 600;  // s

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void CheckTimer();
    void OnCurrencyChange(LocalCurrencyType type, double difference);
    bool OnTimerFinished(Ref<UnbiasedTimerObject> timer);
    void OnFuelCapacityBought(AnalyticItemSource source);
    void OnUnlimitedFuelBought(AnalyticItemSource source);

    Ref<LocalCurrencyManager_SO> localCurrencyManager;
    Ref<UnbiasedTimerController> unbiasedTimerController;
    bool isUnlimitedFuelBought = false;  // nothing to do for the rest of the run
    Subscriptions subscriptions{this};
};
