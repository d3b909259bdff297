// The step "belongings": from now on the log tells what the player has whenever that changes, and a balance below 0 is an error.
#include "career/catalogue/all_race_list_holders.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/app/loop.h"
#include "engine/scripted_player/script.h"
#include "foundation/currency/local_currency_manager.h"

namespace {

// Set by the step; while it is false, WatchBelongings returns at once.
bool watchesBelongings = false;

// Puts everything into one line of text, so that a change in any of these numbers shows up as a
// different string. Upgrades are the sum of all levels, and wins count progressable series only.
std::string Belongings() {
    int cars = 0, upgrades = 0, wins = 0;
    for (const Ref<CarDatabase_SO>& car : AllCarsDatabase_SO::Instance()->InGameItems()) {
        cars += car->IsUnlocked();
        for (const CarUpgradeType type : kCarUpgradeTypes)
            upgrades += car->carUpgradeVariablesHolder->GetUpgradeVariableByType(type)->level;
    }
    for (const Ref<RaceCategoryListHolder_SO>& series : AllRaceListHolders_SO::Instance()->items)
        if (series->isProgressable) wins += series->RaceWinCount();
    const LocalCurrencyManager_SO& money = *LocalCurrencyManager_SO::Instance();
    return Format("{0:0} cash, {1:0} gold, {2} cars, {3} upgrades, {4} wins", money.GetCurrencyValue(LocalCurrencyType::CASH),
                  money.GetCurrencyValue(LocalCurrencyType::GOLD), cars, upgrades, wins);
}

void WatchBelongings() {
    // Kept between frames and not destroyed at exit. It starts empty, so the first look is logged
    // as a change.
    [[clang::no_destroy]] static std::string told;
    if (!watchesBelongings || Loop::IsQuitting()) return;
    for (const auto& [type, balance] : LocalCurrencyManager_SO::Instance()->currencyDictionaryNew)
        if (!(balance.Val >= 0)) LogError(Format("The balance of {0} is {1}", type, balance.Val));
    // The exchange stores the new text and returns the old one for the comparison.
    if (const std::string now = Belongings(); std::exchange(told, now) != now) LogInfo("Belongings: " + now);
}

const Loop::Part watchBelongings(Phase::EndOfFrame, WatchBelongings, -1001);
const ScriptStep::Kind belongingsStep("belongings", [](ScriptStep& step) -> Routine {
    watchesBelongings = step.Value().AsBool();
    co_await NextFrame();
});

}  // namespace
