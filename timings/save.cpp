/*
 * Fills the game's databases with a large set of unlocked and upgraded items, then times how long
 * the save manager takes to write or read them all. Both measures start from the same filling,
 * which is done before the clock starts. The databases belong to the one shared manager, so what
 * the first measure fills is still there for the second.
 */
#include "app/save/save_manager.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/looks/customization_group.h"
#include "cars/paint/decals.h"
#include "cars/upgrades/performance_parts.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/storage/preferences.h"
#include "measure.h"
#include "ui/tutorial/tutorial_save_database.h"

namespace {

// Tops the database up to count and then changes every item, old and new. With 40 items present
// and a count of 150 it makes item_40 to item_149 and changes all 150; a second call adds none. A
// database that already holds more keeps them all.
template <class Database>
void Fill(Database& database, int count, auto change) {
    using Item = typename std::remove_cvref_t<decltype(*database.items[0])>;
    for (int i = database.items.Count(); i < count; ++i) {
        Ref<Item> item = New<Item>();
        item->id = "item_" + std::to_string(i);
        database.items.push_back(item);
    }
    for (const auto& item : database.items) change(*item);
}

// A player who owns a great deal: 2,000 saved items.
SaveManager& Everything() {
    // The counts below add up: 150 + 400 + 900 + 200 + 100 + 50 + 200 = 2,000.
    SaveManager& manager = *SaveManager::Instance();
    Fill(*manager.AllCarsDatabase(), 150, [](CarDatabase_SO& car) {
        car.unlockStatus = CarUnlockStatus::Unlocked;
        for (auto& [type, line] : car.carUpgradeVariablesHolder->upgradeVariables) line->level = 3.5f;
        for (int i = 0; i < 6; ++i) {
            auto& group = car.customizationGroupDict[static_cast<CustomizationType>(i)];
            if (!group) group = New<CustomizationGroup>();
            group->savedItemId = "paint_3";
        }
        car.unlockedDecals = {"flames", "tribal_2"};
    });
    Fill(*manager.AllPerformancePartsSO(), 400, [](PerformancePart& part) { part.totalCount = 2; });
    Fill(*manager.AllDecalsSO(), 900, [](Decal_SO& decal) { decal.lockStatus = LockStatus::Unlocked; });
    Fill(*manager.AllProfileAvatars(), 200, [](UserProfileAvatar& avatar) { avatar.LockStatus = LockStatus::Unlocked; });
    Fill(*manager.AllProfileAvatarFrames(), 100, [](UserProfileAvatarFrame& frame) { frame.LockStatus = LockStatus::Unlocked; });
    Fill(*manager.TutorialSaveData(), 50, [](TutorialStepGraph& steps) { steps.IsCompleted = true; });
    Fill(*manager.AllRaceListHoldersSO(), 200, [](RaceCategoryListHolder_SO& series) {
        series.IsUnlocked = true;
        // Races that are already listed keep their index; only those added to reach ten get their
        // position as index.
        for (int i = series.raceSOList.Count(); i < 10; ++i) {
            series.raceSOList.push_back(New<Race_SO>());
            series.raceSOList.back()->raceIndex = i;
        }
        // Both fields get 3, which as a mask is binary 11, the two lowest bits.
        for (const auto& race : series.raceSOList) race->RacePlayCount = race->EarnedStarsMask = 3;
    });
    return manager;
}

MEASURE("save-all") {
    SaveManager& manager = Everything();
    return {SecondsOf([&] { manager.SaveAll(); }) * 1000, "ms"};
}

MEASURE("load-all") {
    SaveManager& manager = Everything();
    // Saved first and outside the timing, so that the load finds the filled state and not an older
    // one.
    manager.SaveAll();
    return {SecondsOf([&] { manager.LoadAll(); }) * 1000, "ms"};
}

}  // namespace
