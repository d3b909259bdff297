/*
 * Holds a car at a fixed level of detail. Init chooses it from the scene, and in the main menu
 * from whether this car is the active one. Init must come before OnEnableInit, which subscribes to
 * changes of the active car only if Init has found the main menu.
 */
#include "vehicle_bridge/parts/lod_controller.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/spawning/car_database_holder.h"
#include "engine/render/lod_group.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"

DESCRIBE(LODController) { FIELD(lodGroupOnCar); }
DESCRIBE(LODControllerForWheels) {}

void LODController::ForceLODGroups(int lodIndex) {
    forcedLOD = lodIndex;
    lodGroupOnCar->ForceLevel(lodIndex);
}

// When the choice moves in the menu, the former car drops to level 1 and the new one rises to 0.
void LODController::SetLodGroupByActiveCar(Ref<CarDatabase_SO> activeCar) { ForceLODGroups(activeCar == carDatabaseSo ? 0 : 1); }

void LODController::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    CarComponent::Init(controller, isRaceScene);
    lodGroupOnCar->size = 1;
    isMainMenu = GlobalVariablesHolder_SO::Instance()->IsMainMenuScene;
    // Outside the main menu carDatabaseSo stays empty, as no comparison is made there.
    if (!isMainMenu) return ForceLODGroups(isRaceScene ? 1 : 0);
    carDatabaseSo = controller->GetCarComponent<CarDatabaseHolder>()->CarDatabaseSO;
    // The event reports only later changes, so the present choice is read once here.
    SetLodGroupByActiveCar(AllCarsDatabase_SO::Instance()->ActiveCarDatabase());
}

void LODController::OnEnableInit() {
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&LODController::OnRaceStarted>(this));
    if (isMainMenu) subscriptions.Add(CarHub::OnActiveCarChanged, Bind<&LODController::SetLodGroupByActiveCar>(this));
}

void LODController::OnDisableInit() { subscriptions.Clear(); }

// Should the distance ever choose again, the finest level is only for a car that fills the screen.
void LODController::OnRaceStarted() {
    // The levels are edited as a copy and take effect only when set again; the forced level is
    // left alone.
    List<LodGroup::Level> levels = lodGroupOnCar->Levels();
    levels[0].height = 1;
    lodGroupOnCar->SetLevels(std::move(levels));
    lodGroupOnCar->size = 1;
}
