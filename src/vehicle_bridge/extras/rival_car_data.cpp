/*
 * Supplies the names and logos of rival cars from the shared CarSystemConstantsHolder_SO, and
 * falls back where that holder or a car's model is absent. The holder is asked anew at each call
 * and nothing is cached. A database entry takes its display name from its model first and from its
 * own asset name second.
 */
#include "vehicle_bridge/extras/rival_car_data.h"

#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/text/words.h"
#include "engine/ui/sprite.h"

DESCRIBE(RivalCarModel_SO) {
    FIELD(carClass);
    FIELD(carManufacturer);
    FIELD(carModel);
    FIELD(isElectric);
    FIELD(prefab);
    FIELD(defaultThumbnail);
    FIELD(largeImage);
}

DESCRIBE(RivalCarDatabase_SO) {
    FIELD(id);
    FIELD(carModelSO);
    FIELD(carUpgradeVariablesHolder);
}

std::string RivalCarModel_SO::CarBrandString() const {
    const Ref<CarSystemConstantsHolder_SO>& names = CarSystemConstantsHolder_SO::Instance();
    return names ? names->GetManufacturerName(carManufacturer) : EnumName(carManufacturer);
}

std::string RivalCarModel_SO::CarModelString() const {
    const Ref<CarSystemConstantsHolder_SO>& names = CarSystemConstantsHolder_SO::Instance();
    return names ? names->GetModelName(carModel) : EnumName(carModel);
}

Ref<Sprite> RivalCarModel_SO::CarBrandSmallLogo() const {
    const Ref<CarSystemConstantsHolder_SO>& logos = CarSystemConstantsHolder_SO::Instance();
    // Null without the holder: unlike the names, a logo has no substitute here.
    return logos ? logos->GetManufacturerSmallLogo(carManufacturer) : nullptr;
}

Ref<Sprite> RivalCarModel_SO::CarBrandBigLogo() const {
    const Ref<CarSystemConstantsHolder_SO>& logos = CarSystemConstantsHolder_SO::Instance();
    return logos ? logos->GetManufacturerLargeLogo(carManufacturer) : nullptr;
}

std::string RivalCarDatabase_SO::GetDisplayName() const {
    constexpr std::string_view kEnding = " Database";
    if (carModelSO) return carModelSO->FullCarName();
    // A name of nothing but blanks counts as none.
    if (Trim(name).empty()) return "Car";
    // "Rival One Database" becomes "Rival One"; the ending must match exactly, with its space and
    // capital.
    return name.ends_with(kEnding) ? name.substr(0, name.size() - kEnding.size()) : name;
}

void RivalCarDatabase_SO::SetToDefaultValues() {
    // The values live in the holder, so entries that share one are reset together.
    if (carUpgradeVariablesHolder) carUpgradeVariablesHolder->SetToDefaultValues();
}
