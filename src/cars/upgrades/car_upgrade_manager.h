#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "foundation/types/cars.h"

class CarDatabase_SO;
class UnbiasedTimerObject;

class CarUpgradePriceCalculator {
public:
    static int GetUpgradePrice(CarClass carClass, CarUpgradeType type, int stageLevel);  // cash, a multiple of 50
    static void SetUpgradePrice(const CarDatabase_SO& car, CarUpgradeType type);         // a full line keeps its last one
    static void SetCarPrices(const CarDatabase_SO& car);
};

// Carries out the upgrades that screens ask for with the hub's UpgradeCar: takes the cash, and raises the level at once
// or when the line's timer has run out, also while the game was closed.
class CarUpgradeManager : public SubManager {
public:
    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    void OnUpgradeCar(Ref<CarDatabase_SO> car, CarUpgradeType type);
    static float GetUpgradeSeconds(const CarDatabase_SO& car, CarUpgradeType type);

private:
    struct Running {
        Ref<UnbiasedTimerObject> timer;
        Ref<CarDatabase_SO> car;
        CarUpgradeType type;
    };

    void DealWithSavedUpgradeTimers();
    void Watch(const Running& upgrade);
    void OnUpgradeCarAfterTimer(const Ref<CarDatabase_SO>& car, CarUpgradeType type);
    void OnTimerIsDoneForUnbiasedObject(Ref<UnbiasedTimerObject> timer);
    void OnRemainingTimeChanged(Ref<UnbiasedTimerObject> timer);
    void OnUpgradeCooldownRemoveBought();
    void OnUnlockCar(Ref<CarDatabase_SO> car);

    OrderedMap<std::string, Running> timers;  // by the timer's id
    Subscriptions subscriptions{this};
};
