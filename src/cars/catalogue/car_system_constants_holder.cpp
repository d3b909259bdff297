/*
 * Holds the lookup tables for cars: names and logos by maker, names by model, and the lists of
 * models and cars. Loading fills whichever list was left empty, and the lookups then search them
 * from front to back. Names always yield some text by falling back to the enum's name, whereas
 * sprites, models and cars come back null when nothing matches.
 */
#include "cars/catalogue/car_system_constants_holder.h"

#include "career/catalogue/category_unlocks.h"
#include "career/constants/race_constants.h"
#include "career/progression/driver_constants.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/catalogue/cash_constants.h"
#include "engine/text/words.h"
#include "engine/ui/sprite.h"
#include "foundation/holders/car_constants_holder.h"

using CarConstants = CarSystemConstantsHolder_SO;

DESCRIBE(CarManufacturerInfo) {
    FIELD(manufacturer);
    FIELD(displayName);
    FIELD(smallLogo);
    FIELD(largeLogo);
}
DESCRIBE(CarSystemConstantsHolder_SO) {
    FIELD(carModelNames);
    FIELD(carManufacturerInfos);
    FIELD(allCarModels);
    FIELD(allCars);
    FIELD(carConstantsHolder);
    FIELD(raceConstants);
    FIELD(cashConstants);
    FIELD(driverConstantsHolder);
    FIELD(raceCategoryUnlockConstants);
}

// A name of nothing but spaces counts as missing. Any other is returned as written, with its outer
// spaces.
std::string CarManufacturerInfo::DisplayName() const { return Trim(displayName).empty() ? EnumName(manufacturer) : displayName; }

const Ref<CarConstants>& CarConstants::Instance() { return OnlyAsset<CarConstants>("CarSystemConstantsHolder_SO"); }

void CarConstants::OnLoaded() {
    // The map's key decides, so an entry whose own field differs still falls back to the right
    // maker's name.
    for (auto& [maker, info] : carManufacturerInfos) info.manufacturer = maker;
    // Must be done before the models are gathered, as they are taken from this list.
    if (allCars.empty()) allCars = AllCarsDatabase_SO::Instance()->items;
    // A list of models that was filled in by hand is kept as it is.
    if (!allCarModels.empty()) return;
    // A car without a model adds a null entry here, which is why GetCarModelSOByModel tests each
    // one.
    for (const auto& car : allCars) allCarModels.push_back(car->carModelSO);
}

// Find gives null for an unknown model; that and a blank name both lead to the enum's name.
std::string CarConstants::GetModelName(CarModel model) const {
    const std::string* own = carModelNames.Find(model);
    return own && !Trim(*own).empty() ? *own : EnumName(model);
}

std::string CarConstants::GetManufacturerName(CarManufacturer maker) const {
    const CarManufacturerInfo* info = carManufacturerInfos.Find(maker);
    return info ? info->DisplayName() : EnumName(maker);
}

Ref<Sprite> CarConstants::GetManufacturerSmallLogo(CarManufacturer maker) const {
    const CarManufacturerInfo* info = carManufacturerInfos.Find(maker);
    return info ? info->smallLogo : nullptr;
}

Ref<Sprite> CarConstants::GetManufacturerLargeLogo(CarManufacturer maker) const {
    const CarManufacturerInfo* info = carManufacturerInfos.Find(maker);
    return info ? info->largeLogo : nullptr;
}

// The first match wins if two entries share a model; none gives null.
Ref<CarModel_SO> CarConstants::GetCarModelSOByModel(CarModel model) const {
    for (const auto& known : allCarModels)
        if (known && known->carModel == model) return known;
    return {};
}

Ref<CarDatabase_SO> CarConstants::GetCarDatabaseById(std::string_view id) const {
    for (const auto& car : allCars)
        if (car && car->id == id) return car;
    return {};
}

// A car without a model reports GenericClassicMuscleCar, so a search for that value can also find
// such a car.
Ref<CarDatabase_SO> CarConstants::GetCarDatabaseByModel(CarModel model) const {
    for (const auto& car : allCars)
        if (car && car->CarModel() == model) return car;
    return {};
}
