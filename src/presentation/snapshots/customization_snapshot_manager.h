#pragma once

#include "presentation/snapshots/general_snapshot_manager.h"

class CarDatabase_SO;

// Takes the active car's card anew whenever it is disabled, which the customization screen does when it closes.
class CustomizationSnapshotManager : public GeneralShapshotManager {
public:
    void TakeSnapshotOfActiveCar();  // unless a shot is running
    void OnDisableInit() override;

private:
    Routine TakeSnapshot(Ref<Transform> place, Ref<CarDatabase_SO> car);

    RunningRoutine shot;
};
