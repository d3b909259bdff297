/*
 * Keeps the player's choice of car as an id, which is what gets saved, and resolves it to the car
 * by lookup when asked.
 */
#include "cars/all_cars_database.h"

#include "foundation/events/car_system.h"

DESCRIBE(AllCarsDatabase_SO) {
    Base<SaveableDatabaseRootOnly<CarDatabase_SO>>();
    Field("activeCarID", &AllCarsDatabase_SO::activeCarID).Saved("aci");
}

const Ref<AllCarsDatabase_SO>& AllCarsDatabase_SO::Instance() { return OnlyAsset<AllCarsDatabase_SO>("All Cars Database"); }

List<Ref<CarDatabase_SO>> AllCarsDatabase_SO::GetUnlockedCars() const {
    List<Ref<CarDatabase_SO>> unlocked;
    for (const auto& car : items)
        if (car->UnlockStatus() == CarUnlockStatus::Unlocked) unlocked.push_back(car);
    return unlocked;
}

void AllCarsDatabase_SO::SetActiveCar(const Ref<CarDatabase_SO>& car) {
    // Set before the event, because ActiveCarDatabase finds the car through this id. A null car
    // clears the choice and is saved too, but raises no event.
    activeCarID = car ? car->id : "";
    if (car) Quenbrel::CarSystem::EventManager::ActiveCarChanged(ActiveCarDatabase());
    SaveAtEndOfTheFrame();
}

void AllCarsDatabase_SO::SetToDefaultValues() {
    SaveableDatabaseRootOnly::SetToDefaultValues();
    IsCarsUpdated = false;
    activeCarID.clear();
}
