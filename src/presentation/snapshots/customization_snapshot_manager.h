#pragma once

#include "foundation/init/mono_init.h"

class CarDatabase_SO;

// Takes the active car's card anew whenever it is disabled, which the customization screen does when it closes.
class CustomizationSnapshotManager : public MonoInit_Base {
public:
    void TakeSnapshotOfActiveCar();  // unless a shot is running
    void OnDisableInit() override;

private:
    Routine TakeSnapshot(Ref<Transform> place, Ref<CarDatabase_SO> car);

    RunningRoutine shot;
};
