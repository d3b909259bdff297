#pragma once

#include "foundation/events/subscriptions.h"
#include "vehicle_bridge/parts/car_component.h"

class CarDatabase_SO;
class LodGroup;

// Lets the scene choose how fine a car is drawn, not the distance: level 1 in races, 0 where the car is admired. In the main
// menu that is only the chosen one.
class LODController : public CarComponent {
public:
    Ref<LodGroup> lodGroupOnCar;
    int forcedLOD = -1;  // -1: none yet

    void ForceLODGroups(int lodIndex);
    void SetLodGroupByActiveCar(Ref<CarDatabase_SO> activeCar);

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnRaceStarted();

    Ref<CarDatabase_SO> carDatabaseSo;  // only in the main menu
    bool isMainMenu = false;
    Subscriptions subscriptions{this};
};

class LODControllerForWheels : public LODController {};
