// A car that only rivals drive, as far as screens show it.
#pragma once

#include "cars/catalogue/car_identity.h"
#include "engine/assets/asset.h"
#include "foundation/types/cars.h"

class CarUpgradeVariablesHolder;
class SceneObject;
class Sprite;

// Identity and pictures of a rival's car. It stores enum values and looks up their text and logos
// only on request.
class RivalCarModel_SO : public DataAsset {
public:
    CarClass carClass = CarClass::D;
    CarManufacturer carManufacturer = CarManufacturer::GENERIC;
    CarModel carModel = CarModel::GenericClassicMuscleCar;
    bool isElectric = false;
    Ref<SceneObject> prefab;
    Ref<Sprite> defaultThumbnail, largeImage;

    std::string CarBrandString() const;
    std::string CarModelString() const;
    // Each half has its own fallback, so this works without the constants holder too.
    std::string FullCarName() const { return CarBrandString() + " " + CarModelString(); }
    Ref<Sprite> CarBrandSmallLogo() const;
    Ref<Sprite> CarBrandBigLogo() const;
};

// Ties an id and upgrade values to a model. The accessors read through to the model, so callers
// need not test it for null themselves.
class RivalCarDatabase_SO : public DataAsset {
public:
    std::string id;
    Ref<RivalCarModel_SO> carModelSO;
    Ref<CarUpgradeVariablesHolder> carUpgradeVariablesHolder;

    // The model's, or the first of each without one.
    ::CarClass CarClass() const { return carModelSO ? carModelSO->carClass : ::CarClass{}; }
    // Empty braces give the enum value zero, which need not be the GENERIC that a new model starts
    // with.
    CarManufacturer Manufacturer() const { return carModelSO ? carModelSO->carManufacturer : CarManufacturer{}; }
    ::CarModel CarModel() const { return carModelSO ? carModelSO->carModel : ::CarModel{}; }
    // Null also when the model itself has no prefab, so test it before use.
    Ref<SceneObject> Prefab() const { return carModelSO ? carModelSO->prefab : nullptr; }

    std::string GetDisplayName() const;  // without a model, after the asset
    void SetToDefaultValues();
};
