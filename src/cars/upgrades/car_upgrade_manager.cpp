#include "cars/upgrades/car_upgrade_manager.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/catalogue/cash_constants.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/text/format.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"

namespace CarHub = Quenbrel::CarSystem::EventManager;
using Upgrades = CarUpgradeManager;

DESCRIBE(CarUpgradeManager) {}

namespace {

UpgradeVariable& LineOf(const CarDatabase_SO& car, CarUpgradeType type) {
    return *car.carUpgradeVariablesHolder->GetUpgradeVariableByType(type);
}

}  // namespace

int CarUpgradePriceCalculator::GetUpgradePrice(CarClass carClass, CarUpgradeType type, int stageLevel) {
    constexpr int kStep = 50;
    const CashConstants_SO& cash = *CarSystemConstantsHolder_SO::Instance()->cashConstants;
    const float price = cash.baseUpgradePrices[static_cast<size_t>(type)] *
                        std::pow(cash.tierPriceMultiplier, static_cast<float>(carClass)) *
                        cash.stageMultiplier[static_cast<size_t>(stageLevel - 1)];
    return ToInt(price / kStep) * kStep;
}

void CarUpgradePriceCalculator::SetUpgradePrice(const CarDatabase_SO& car, CarUpgradeType type) {
    UpgradeVariable& line = LineOf(car, type);
    if (line.GetCarUpgradeState() == CarUpgradeState::MaxOut) return;
    line.UpgradePrice = GetUpgradePrice(car.CarClass(), type, ToInt(line.StageLevel()));
}

void CarUpgradePriceCalculator::SetCarPrices(const CarDatabase_SO& car) {
    for (CarUpgradeType type : kCarUpgradeTypes) SetUpgradePrice(car, type);
}

void Upgrades::InitAwake() {
    DealWithSavedUpgradeTimers();
    for (const auto& car : AllCarsDatabase_SO::Instance()->GetUnlockedCars()) CarUpgradePriceCalculator::SetCarPrices(*car);
}

void Upgrades::OnEnableInit() {
    subscriptions.Add(CarHub::OnUpgradeCar, Bind<&Upgrades::OnUpgradeCar>(this));
    subscriptions.Add(CarHub::OnUnlockCar, Bind<&Upgrades::OnUnlockCar>(this));
    subscriptions.Add(CarHub::OnUpgradeCooldownRemoveBought, Bind<&Upgrades::OnUpgradeCooldownRemoveBought>(this));
}

void Upgrades::OnDisableInit() { subscriptions.Clear(); }

float Upgrades::GetUpgradeSeconds(const CarDatabase_SO& car, CarUpgradeType type) {
    if (GlobalVariablesHolder_SO::Instance()->isUpgradeCooldownRemoveBought->Value) return 0;
    const auto& waits = CarSystemConstantsHolder_SO::Instance()->carConstantsHolder->upgradeWaitingTimes;
    return waits[static_cast<size_t>(car.CarClass())][static_cast<size_t>(ToInt(LineOf(car, type).level))];
}

// All that can refuse the upgrade is asked before the cash is taken.
void Upgrades::OnUpgradeCar(Ref<CarDatabase_SO> car, CarUpgradeType type) {
    UpgradeVariable& line = LineOf(*car, type);
    if (line.UpgradeTimer || line.GetCarUpgradeState() != CarUpgradeState::Available) return;
    const float seconds = GetUpgradeSeconds(*car, type);
    CarUpgradePriceCalculator::SetUpgradePrice(*car, type);
    const AnalyticItemRecord record{AnalyticItem{AnalyticItemType::car_upgrade, EnumName(type)}, {}};
    if (!LocalCurrencyManager_SO::Instance()->CheckCurrencyEnoughAndSpend(LocalCurrencyType::CASH, line.UpgradePrice, record))
        return;
    if (seconds <= 0) return OnUpgradeCarAfterTimer(car, type);

    line.SetUpgradeTimer(Format("ut_{0}{1}", car->id, static_cast<int>(type)), seconds);
    Watch({line.UpgradeTimer, car, type});
    CarHub::CarUpgradeTimerStarted(car, type);
    AllCarsDatabase_SO::Instance()->SaveInstant();
}

void Upgrades::OnUpgradeCarAfterTimer(const Ref<CarDatabase_SO>& car, CarUpgradeType type) {
    UpgradeVariable& line = LineOf(*car, type);
    line.ClearTimer();
    line.Upgrade();
    CarUpgradePriceCalculator::SetUpgradePrice(*car, type);
    CarHub::CarUpgraded(car, type);
    AllCarsDatabase_SO::Instance()->SaveInstant();
}

void Upgrades::DealWithSavedUpgradeTimers() {
    for (CarUpgradeType type : kCarUpgradeTypes)
        for (const auto& car : AllCarsDatabase_SO::Instance()->GetUnlockedCars()) {
            const Ref<UnbiasedTimerObject> timer = LineOf(*car, type).UpgradeTimer;
            if (!timer) continue;
            if (timer->IsTimerZero()) {
                timer->SetStatus(UnbiasedTimerStatus::USER_HAS_SEEN);
                OnUpgradeCarAfterTimer(car, type);
            } else {
                Watch({timer, car, type});
                Quenbrel::Common::EventManager::AddUnbiasedTimedObjectToList(timer, false);
            }
        }
}

void Upgrades::Watch(const Running& upgrade) {
    timers[upgrade.timer->id] = upgrade;
    upgrade.timer->OnTimerFinished += Bind<&Upgrades::OnTimerIsDoneForUnbiasedObject>(this);
    upgrade.timer->OnRemainingTimeChanged += Bind<&Upgrades::OnRemainingTimeChanged>(this);
}

void Upgrades::OnTimerIsDoneForUnbiasedObject(Ref<UnbiasedTimerObject> timer) {
    timer->OnTimerFinished -= Bind<&Upgrades::OnTimerIsDoneForUnbiasedObject>(this);
    timer->OnRemainingTimeChanged -= Bind<&Upgrades::OnRemainingTimeChanged>(this);
    if (!timers.Contains(timer->id)) return;
    const Running upgrade = timers.At(timer->id);
    timer->SetStatus(UnbiasedTimerStatus::USER_HAS_SEEN);
    timers.Remove(timer->id);
    OnUpgradeCarAfterTimer(upgrade.car, upgrade.type);
}

void Upgrades::OnRemainingTimeChanged(Ref<UnbiasedTimerObject>) {
    AllCarsDatabase_SO::Instance()->SaveAtEndOfTheFrame();
}

// The timers' manager finds them run out on its next round.
void Upgrades::OnUpgradeCooldownRemoveBought() {
    for (const auto& [id, upgrade] : timers) upgrade.timer->SetEndDateTime(DateTime());
}

void Upgrades::OnUnlockCar(Ref<CarDatabase_SO> car) { CarUpgradePriceCalculator::SetCarPrices(*car); }
