// The hub of scenes that are put together by hand. The race scene neither tells nor hears anything here.
#pragma once

#include "foundation/events/hub.h"
#include "foundation/types/cars.h"
#include "race/scene_scripts/race_mode_definitions.h"

class CarDatabase_SO;

namespace SceneScripts::EventManager {

EVENT(CarLoaded, Ref<Transform>);
EVENT(RivalCarLoaded, Ref<Transform>);

EVENT(UpgradeCar, Ref<CarDatabase_SO>, CarUpgradeType);
EVENT(CarUpgraded, Ref<CarDatabase_SO>, CarUpgradeType);
EVENT(CarUpgradeTimerStarted, Ref<CarDatabase_SO>, CarUpgradeType);
EVENT(UnlockCar, Ref<CarDatabase_SO>);

EVENT(RaceStarted, RaceModeType);
HUB Event<bool> OnRaceFinished;  // won
HUB Event<RaceModeResult> OnRaceFinishedWithResult;
inline void RaceFinished(bool won, const RaceModeResult& result) {
    OnRaceFinished(won);
    OnRaceFinishedWithResult(result);
}

EVENT(PatientHeartRateChanged, float);  // beats a minute
EVENT(PatientShockWarning);
EVENT(PatientDelivered, bool);  // alive

}  // namespace SceneScripts::EventManager
