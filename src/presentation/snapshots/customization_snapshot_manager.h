#pragma once

#include "foundation/events/subscriptions.h"
#include "presentation/snapshots/general_snapshot_manager.h"

class CarDatabase_SO;

// Takes the active car's card anew whenever it is disabled, which the customization screen does when it closes. When the game
// ended before that, the card is taken as soon as the car stands in the garage again.
class CustomizationSnapshotManager : public GeneralShapshotManager {
public:
    static void NoteRestyled(const CarDatabase_SO& car);
    void TakeSnapshotOfActiveCar();  // unless a shot is running
    void OnDisableInit() override;

    void OnEnable();
    void OnDisable() { subscriptions.Clear(); }

private:
    void TakeOutdatedSnapshot();
    Routine TakeSnapshot(Ref<Transform> place, Ref<CarDatabase_SO> car);

    RunningRoutine shot;
    Subscriptions subscriptions{this};
};
