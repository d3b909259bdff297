#pragma once

#include "career/catalogue/race_types.h"
#include "engine/core/list.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class RaceCategoryListHolder_SO;
class RaceEvent;

// Decides when a series looks at the player's garage: when he first drives in it, and again after every few wins.
class RaceDifficultySaveManager : public SubManager {
public:
    using Series = Ref<RaceCategoryListHolder_SO>;
    static constexpr int SnapshotRaceInterval = 4;

    // Both tell whether anything has changed.
    static bool MigrateSnapshots(const List<Series>& nonEventCategories, const List<Series>& allCategories);
    static bool TakeFirstSnapshot(const Series& category);

    void OnEnableInit() override;
    void OnDisableInit() override { subscriptions.Clear(); }

private:
    void OnRaceStarted();
    void OnEventStarted(Ref<RaceEvent> event);
    void OnRaceCategoryUpdatedAfterRace(Series series, RaceType, RaceCategory, CarClass, bool won);

    Subscriptions subscriptions{this};
};
