/*
 * Runs the game at chosen dates and reaches into its catalogues and currencies. The clock is set
 * before the game starts, so the managers see the wanted date from their first frame.
 */
#include "support/progress_test.h"

#include "career/catalogue/all_race_list_holders.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/time/online_time.h"

void ProgressTest::SetUp() {
    Clocks::SetDate(kToday.Ticks());
    RaceTest::SetUp();
}

// Pending saves are finished first, as the new start has only what was stored. Then routines and
// scenes end, since StartGame expects that no scene is left.
void ProgressTest::Restart(DateTime when) {
    SaveableDatabaseRootOnly_Base::FinishPendingSaves();
    Routines::StopEverything();
    Scenes::EndAll();
    Clocks::SetDate(when.Ticks());
    StartGame();
}

void ProgressTest::GoTo(DateTime when) {
    // The game's time is the clock plus this difference. With a difference of one hour, noon is
    // reached by setting the clock to 11:00.
    Clocks::SetDate((when - OnlineTime::Instance().difference).Ticks());
    RunSeconds(1);
}

Ref<RaceCategoryListHolder_SO> ProgressTest::Series(std::string_view id) {
    for (const auto& series : AllRaceListHolders_SO::Instance()->GetAllCategories())
        if (series->id == id) return series;
    return {};
}

Ref<CarDatabase_SO> ProgressTest::Car(std::string_view id, std::optional<float> level) {
    const auto car = AllCarsDatabase_SO::Instance()->GetCarSOByID(id);
    if (level)
        for (const auto& [type, line] : car->carUpgradeVariablesHolder->upgradeVariables) line->level = *level;
    return car;
}

double ProgressTest::Balance(LocalCurrencyType type) { return LocalCurrencyManager_SO::Instance()->GetCurrencyValue(type); }
void ProgressTest::SetBalance(LocalCurrencyType type, double amount) {
    LocalCurrencyManager_SO::Instance()->SetCurrencyValue(type, amount);
}
