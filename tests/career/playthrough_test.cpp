// The whole story, by a driver who begins with nothing and spends only what he earns. It takes some minutes, optimised:
//
//     --gtest_also_run_disabled_tests --gtest_filter='Playthrough*'
//
// With SAVES=DIR the player's folder after each chapter is left there, to look at the late game: ./play --data DIR/after-5
#include <filesystem>
#include <iostream>

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/scripted_player/eyes.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "engine/time/clock.h"
#include "engine/ui/focus.h"
#include "engine/ui/selectable.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/hubs.h"
#include "foundation/save/saveable.h"
#include "race/core/race_shortcut.h"
#include "scripted_driver/scripted_driver.h"
#include "support/menu_test.h"

namespace {

class Playthrough : public MenuTest {
protected:
    struct Tally {
        int driven = 0, lost = 0, besideTheStory = 0;
        double waited = 0;  // s
    };

    static Ref<RaceCategoryListHolder_SO> SeriesOf(int chapter, const char* key) {
        return RaceShortcut::FindRace(Format("ch{0}_{1}/1", chapter, key))->raceCategoryListHolder;
    }

    static Ref<CarDatabase_SO> OwnedCar(CarClass wanted) {
        for (const auto& car : AllCarsDatabase_SO::Instance()->InGameItems())
            if (car->IsUnlocked() && car->CarClass() == wanted) return car;
        return {};
    }

    static bool CanClick(const char* name) {
        return std::ranges::any_of(Eyes::Controls(name),
                                   [](const auto& one) { return one->IsInteractable() && Focus::IsUncovered(*one); });
    }

    static void ClickThroughTo(const char* goal) {
        for (int second = 0; second < 400 && !CanClick(goal); ++second) {
            for (const char* name : {"Race/Give Up", "Rewards/Continue", "Race/No Thanks", "Close", "Shared/Back"})
                if (CanClick(name)) Click(name);
            RunSeconds(1);
        }
    }

    // The lowest lines first. Tells whether one is being fitted.
    static bool Upgrade(const Ref<CarDatabase_SO>& car) {
        const auto line = [&car](CarUpgradeType type) { return car->carUpgradeVariablesHolder->GetUpgradeVariableByType(type); };
        auto types = kCarUpgradeTypes;
        for (int round = 0; round < 5; ++round) {
            std::ranges::stable_sort(types, {}, [&](CarUpgradeType type) { return line(type)->level; });
            for (const CarUpgradeType type : types) CarHub::UpgradeCar(car, type);
        }
        return std::ranges::any_of(types, [&](CarUpgradeType type) { return static_cast<bool>(line(type)->UpgradeTimer); });
    }

    static Ref<Race_SO_Base> SideRace(int chapter, int turn) {
        const auto trials = SeriesOf(chapter, "trials"), jobs = SeriesOf(chapter, "jobs");
        if (turn % 2 == 0 && trials->RaceWinCount() < trials->RaceCount()) return trials->ProgressCursorRace();
        return jobs->raceSOList[turn % jobs->RaceCount()];
    }

    bool Drive(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) {
        if (race->raceCategoryListHolder->raceCategory == RaceCategory::FastBuck)
            while (!LocalCurrencyManager_SO::Instance()->CheckCurrencyEnoughAndSpend(LocalCurrencyType::FUEL, 1, {}))
                WaitAMinute();
        RaceShortcut::Choose(race, car);
        CommonHub::LoadScene("Racing");
        Settle();
        ScriptedDriver::TakeWheel(true);
        ClickThroughTo("Race/Home");
        ScriptedDriver::TakeWheel(false);
        const bool won = Eyes::SeesText("Victory");
        Click("Race/Home");
        ClickThroughTo("Main Menu/Races");
        ++tally.driven;
        tally.lost += !won;
        std::cout << Format("  {0,-16} {1,-20} {2:0} VP  {3}, {4:0} cash", race->name, race->GameMode(),
                            car->carUpgradeVariablesHolder->GetVehiclePoint(), won ? "won" : "LOST",
                            Balance(LocalCurrencyType::CASH))
                  << std::endl;
        return won;
    }

    void WaitAMinute() {
        RunSeconds(60);
        tally.waited += 60;
    }

    static void KeepSave(int chapter) {
        const char* folder = std::getenv("SAVES");
        if (!folder) return;
        SaveableDatabaseRootOnly_Base::FinishPendingSaves();
        Preferences::Flush();
        std::filesystem::create_directories(folder);
        std::filesystem::copy(Files::PersistentFolder(), Format("{0}/after-{1}", folder, chapter),
                              std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    }

    Tally tally;
};

TEST_F(Playthrough, DISABLED_WhoSpendsOnlyWhatHeEarnsBeatsTheFifthLeader) {
    for (int chapter = 1; chapter <= 5; ++chapter) {
        const auto story = SeriesOf(chapter, "career");
        const Ref<CarDatabase_SO> car = OwnedCar(story->carClass);
        ASSERT_TRUE(car && story->IsUnlocked) << "chapter " << chapter;
        const double begun = Time::Real();
        tally = {};
        for (bool beaten = false; story->RaceWinCount() < story->RaceCount();) {
            ASSERT_LT(tally.driven, 60) << "a wall at " << story->ProgressCursorRace()->name;
            const bool fitting = Upgrade(car), admitted = story->ProgressCursorRace()->requirements.isRequirementMeets(car);
            if (admitted && !std::exchange(beaten, false)) beaten = !Drive(story->ProgressCursorRace(), car);
            else if (fitting && !admitted) WaitAMinute();
            else Drive(SideRace(chapter, tally.besideTheStory++), car);
        }
        std::cout << Format("Chapter {0}: {1} races, {2} lost, {3} beside the story; {4:0} minutes, {5:0} of them waited",
                            chapter, tally.driven, tally.lost, tally.besideTheStory, (Time::Real() - begun) / 60,
                            tally.waited / 60)
                  << std::endl;
        KeepSave(chapter);
    }
}

}  // namespace
