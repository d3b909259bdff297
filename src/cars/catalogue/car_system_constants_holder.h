#pragma once

#include "cars/catalogue/car_identity.h"
#include "engine/assets/asset.h"

class CarConstantsHolder_SO;
class CarDatabase_SO;
class CarModel_SO;
class CashConstants_SO;
class DriverConstants_SO;
class RaceCategoryUnlockConstants;
class RaceConstants_SO;
class Sprite;

struct CarManufacturerInfo {
    CarManufacturer manufacturer = CarManufacturer::GENERIC;
    std::string displayName;
    Ref<Sprite> smallLogo, largeLogo;

    std::string DisplayName() const;  // the enumerator's name where there is none
};

// Where everything about cars begins.
class CarSystemConstantsHolder_SO : public DataAsset {
public:
    static const Ref<CarSystemConstantsHolder_SO>& Instance();

    OrderedMap<CarModel, std::string> carModelNames;
    OrderedMap<CarManufacturer, CarManufacturerInfo> carManufacturerInfos;
    List<Ref<CarModel_SO>> allCarModels;  // left empty in content: those of all cars
    List<Ref<CarDatabase_SO>> allCars;    // left empty in content: those of the catalogue
    Ref<CarConstantsHolder_SO> carConstantsHolder;
    Ref<RaceConstants_SO> raceConstants;
    Ref<CashConstants_SO> cashConstants;
    Ref<DriverConstants_SO> driverConstantsHolder;
    Ref<RaceCategoryUnlockConstants> raceCategoryUnlockConstants;

    // What has no name of its own is called like its enumerator.
    std::string GetModelName(CarModel model) const;
    std::string GetManufacturerName(CarManufacturer maker) const;
    Ref<Sprite> GetManufacturerSmallLogo(CarManufacturer maker) const;
    Ref<Sprite> GetManufacturerLargeLogo(CarManufacturer maker) const;

    // The first that fits, or none.
    Ref<CarModel_SO> GetCarModelSOByModel(CarModel model) const;
    Ref<CarDatabase_SO> GetCarDatabaseById(std::string_view id) const;
    Ref<CarDatabase_SO> GetCarDatabaseByModel(CarModel model) const;

    void OnLoaded() override;
};
