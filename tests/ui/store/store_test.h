// The menu of a player who can be made rich or poor, and whose game can be started again to see what was saved.
#pragma once

#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/ui/selectable.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/currency/reward.h"
#include "support/menu_test.h"

struct StoreTest : MenuTest {
    static constexpr LocalCurrencyType kCash = LocalCurrencyType::CASH, kGold = LocalCurrencyType::GOLD,
                                       kFuel = LocalCurrencyType::FUEL;

    static Ref<CarDatabase_SO> Car(std::string_view id) { return AllCarsDatabase_SO::Instance()->GetCarSOByID(id); }
    static UpgradeVariable& Line(std::string_view car, CarUpgradeType type = CarUpgradeType::TopSpeed) {
        return *Car(car)->carUpgradeVariablesHolder->GetUpgradeVariableByType(type);
    }
    static void Give(std::string_view words) { Reward_Base::FromWords(words)->GiveReward({}); }
    static bool IsToldOfShortfall() { return Eyes::SeesPopUp("LocalCurrencyNotAvailablePopUp"); }
    static bool CanPress(std::string_view name) {
        return std::ranges::any_of(Eyes::Controls(name),
                                   [](const Ref<Selectable>& control) { return control->IsInteractable(); });
    }
    static void TakeRewards() {
        ASSERT_TRUE(RunUntil([] { return Eyes::SeesPopUp("ShowPackRewardsPopup") && CanPress("Rewards/Continue"); }))
            << Eyes::Describe();
        RunSeconds(3);
        Click("Rewards/Continue");
    }

    void Restart() {
        SaveableDatabaseRootOnly_Base::FinishPendingSaves();
        Routines::StopEverything();
        Scenes::EndAll();
        StartGame();
    }
};
