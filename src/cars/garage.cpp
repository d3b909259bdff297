/*
 * Describes the saved garage pages and resets them to a single page of the unlocked cars.
 */
#include "cars/garage.h"

#include "cars/all_cars_database.h"

DESCRIBE(Garage_SO) {
    Base<SaveableDatabaseRootOnly<SaveableDataAsset>>();
    Field("garageIndexAndCarIDListList", &Garage_SO::garageIndexAndCarIDListList).Saved("gl").ReplaceOnRead();
}

void Garage_SO::SetToDefaultValues() {
    SaveableDatabaseRootOnly::SetToDefaultValues();
    // The one page exists even without a car database.
    garageIndexAndCarIDListList.assign(1, {});
    if (const auto& cars = AllCarsDatabase_SO::Instance())
        for (const auto& car : cars->GetUnlockedCars()) garageIndexAndCarIDListList[0].push_back(car->id);
}
