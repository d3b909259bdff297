#include "economy/events/race_difficulty_save_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "foundation/events/car_system.h"
#include "foundation/events/in_game.h"
#include "foundation/events/race_flow.h"

DESCRIBE(RaceDifficultySaveManager) {}

void RaceDifficultySaveManager::OnEnableInit() {
    const auto& catalogue = AllRaceListHolders_SO::Instance();
    if (MigrateSnapshots(catalogue->items, catalogue->GetAllCategories())) catalogue->SaveAtEndOfTheFrame();
    subscriptions.Add(Quenbrel::InGameSystem::Events::EventManager::OnRaceStarted,
                      Bind<&RaceDifficultySaveManager::OnRaceStarted>(this));
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnEventStarted, Bind<&RaceDifficultySaveManager::OnEventStarted>(this));
    subscriptions.Add(Quenbrel::InGameSystem::EventManager::OnRaceCategoryUpdatedAfterRace,
                      Bind<&RaceDifficultySaveManager::OnRaceCategoryUpdatedAfterRace>(this));
}

bool RaceDifficultySaveManager::MigrateSnapshots(const List<Series>& nonEventCategories, const List<Series>& allCategories) {
    bool changed = false;
    for (const Series& series : nonEventCategories)
        changed |= series->SavedDifficultiesData.DropLaunchSnapshot(series->IsProgressCursorAtFirst());
    for (const Series& series : allCategories) {
        SavedDifficulties& snapshot = series->SavedDifficultiesData;
        if (!snapshot.HasSnapshot() || !snapshot.savedVehiclePoints.Empty()) continue;
        snapshot.savedVehiclePoints = SavedDifficulties::CaptureBestVehiclePoints();
        changed = true;
    }
    return changed;
}

bool RaceDifficultySaveManager::TakeFirstSnapshot(const Series& category) {
    if (category->SavedDifficultiesData.HasSnapshot()) return false;
    category->SavedDifficultiesData.Capture(category->GetProgressCursorIndex());
    return true;
}

void RaceDifficultySaveManager::OnRaceStarted() {
    const auto& race = ActiveRaceVariablesHolder_SO::Instance()->PlayedRace;
    const Series series = race ? race->raceCategoryListHolder : nullptr;
    if (series && !series->isTest && TakeFirstSnapshot(series)) AllRaceListHolders_SO::Instance()->SaveAtEndOfTheFrame();
}

void RaceDifficultySaveManager::OnEventStarted(Ref<RaceEvent> event) {
    for (const Series& series : event->GetCategories())
        if (TakeFirstSnapshot(series)) AllRaceListHolders_SO::Instance()->SaveAtEndOfTheFrame();
}

void RaceDifficultySaveManager::OnRaceCategoryUpdatedAfterRace(Series series, RaceType, RaceCategory, CarClass, bool won) {
    const int cursor = series->GetProgressCursorIndex();
    SavedDifficulties& snapshot = series->SavedDifficultiesData;
    if (!won || series->IsCategoryFinished() || !snapshot.HasSnapshot() || cursor % SnapshotRaceInterval != 0) return;
    snapshot.Capture(cursor);
    AllRaceListHolders_SO::Instance()->SaveAtEndOfTheFrame();
}
