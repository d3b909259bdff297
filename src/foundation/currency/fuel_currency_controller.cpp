/*
 * Refills the fuel over time and trims what exceeds the tank. The running timer is kept in
 * LocalCurrencyManager_SO, where it is saved, and mirrored in an UnbiasedTimerController that
 * reports when it ends. InitAwake must come before OnEnableInit, since it creates that controller.
 * Once unlimited fuel is bought, enabling and disabling do nothing.
 */
#include "foundation/currency/fuel_currency_controller.h"

#include "foundation/events/common.h"

DESCRIBE(FuelCurrencyController) {}

using Controller = FuelCurrencyController;
namespace EventManager = Quenbrel::Common::EventManager;
constexpr auto kFuel = LocalCurrencyType::FUEL;

void Controller::InitAwake() {
    localCurrencyManager = LocalCurrencyManager_SO::Instance();
    isUnlimitedFuelBought = localCurrencyManager->IsUnlimitedFuelBought();
    // Stays null when fuel is unlimited; the early returns in OnEnableInit and OnDisableInit keep
    // it from being used.
    if (!isUnlimitedFuelBought) unbiasedTimerController = New<UnbiasedTimerController>(Bind<&Controller::OnTimerFinished>(this));
}

void Controller::OnEnableInit() {
    if (isUnlimitedFuelBought) return;
    // Hands over the timer from the save, which may be empty; CheckTimer then starts one or drops
    // it to suit the balance.
    unbiasedTimerController->SetTimer(localCurrencyManager->FuelUnbiasedTimerObject, false);
    unbiasedTimerController->OnEnableInit();
    CheckTimer();
    subscriptions.Add(EventManager::OnCurrencyChange, Bind<&Controller::OnCurrencyChange>(this));
    subscriptions.Add(EventManager::OnFuelCapacityBought, Bind<&Controller::OnFuelCapacityBought>(this));
    subscriptions.Add(EventManager::OnUnlimitedFuelBought, Bind<&Controller::OnUnlimitedFuelBought>(this));
}

void Controller::OnDisableInit() {
    if (isUnlimitedFuelBought) return;
    unbiasedTimerController->OnDisableInit();
    subscriptions.Clear();
}

void Controller::CheckTimer() {
    // A reference to the manager's own field, so assigning it changes what is saved. A full tank
    // drops the timer, a tank with room and no timer starts one, and a timer already running is
    // left alone without a save.
    Ref<UnbiasedTimerObject>& timer = localCurrencyManager->FuelUnbiasedTimerObject;
    if (localCurrencyManager->GetCurrencyValue(kFuel) >= localCurrencyManager->MaxFuelAmountWithExtraCapacityVariable()) {
        timer = nullptr;
        unbiasedTimerController->ReleaseTimer();
    } else if (!unbiasedTimerController->HasTimer()) {
        timer = UnbiasedTimerObject::CreateTimerObject("FUELTIMER", static_cast<float>(Interval));
        unbiasedTimerController->SetTimer(timer, false);
    } else {
        return;
    }
    localCurrencyManager->SaveAtEndOfTheFrame();
}

void Controller::OnCurrencyChange(LocalCurrencyType type, double) {
    if (type != kFuel) return;
    CheckTimer();
    const double excess =
        localCurrencyManager->GetCurrencyValue(kFuel) - localCurrencyManager->MaxFuelAmountWithExtraCapacityVariable();
    if (excess <= 0) return;
    // With 13 units in a tank for 10, this spends 3. Spend announces a change as well; if that
    // leads back here, the excess is 0 and the chain ends.
    localCurrencyManager->Spend(kFuel, excess,
                                {AnalyticItem{AnalyticItemType::other, "capacity_limit"},
                                 AnalyticItemSource(AnalyticItemSourceCategory::other, "capacity_limit")});
}

bool Controller::OnTimerFinished(Ref<UnbiasedTimerObject>) {
    // Counted before Add, whose announcement can make CheckTimer drop the timer. With 4 missing
    // and 2 intervals passed, 2 are granted and the timer restarts; with 3 missing and 5 passed,
    // only 3 are granted.
    const int intervals =
        UnbiasedTimerObjectNullCheckHelper::HowManyIntervalPassed(localCurrencyManager->FuelUnbiasedTimerObject, Interval);
    const int grant = std::min(localCurrencyManager->MissingFuel(), intervals);
    if (grant > 0) localCurrencyManager->Add(kFuel, grant, {AnalyticItemSourceCategory::timer, "fuel_timer"});
    localCurrencyManager->SaveAtEndOfTheFrame();
    if (localCurrencyManager->MissingFuel() > 0) {
        unbiasedTimerController->ResetTimer(Interval);
        return false;
    }
    localCurrencyManager->FuelUnbiasedTimerObject = nullptr;
    unbiasedTimerController->ReleaseTimer();
    return true;
}

void Controller::OnFuelCapacityBought(AnalyticItemSource source) {
    // Missing fuel is measured against the enlarged tank, so ExtraFuelCapacityCount must have
    // risen before this event: 10 units with a count of 1 leave 10 to add.
    if (int missing = localCurrencyManager->MissingFuel(); missing > 0) localCurrencyManager->Add(kFuel, missing, source);
}

void Controller::OnUnlimitedFuelBought(AnalyticItemSource) {
    unbiasedTimerController->ReleaseTimer();
    OnDisableInit();
    // Set last, because OnDisableInit returns at once when it is true and would leave the
    // subscriptions in place.
    isUnlimitedFuelBought = true;
}
