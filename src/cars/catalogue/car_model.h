#pragma once

#include "cars/catalogue/car_identity.h"
#include "engine/assets/asset.h"
#include "foundation/helpers/resource_reference.h"
#include "foundation/types/cars.h"

class AnimationCurve_SO;
class CarPerformanceProfile_SO;
class Sprite;

// How a model's engine sounds.
class CarSound_SO : public DataAsset {
public:
    TextAssetResourceReference soundReference;
    Ref<AnimationCurve_SO> streetAndDriftCurve;  // that of all cars when it is empty
    float volume = 1;

    float SoundingRevs(float share) const;  // how high it sounds at this share of its revs, from 0 to 1
    Ref<TextAsset> SoundAsset() const { return soundReference.GetObject(); }
};

// What is the same for all cars of a model, whoever owns them.
class CarModel_SO : public DataAsset {
public:
    CarClass carClass = CarClass::D;
    Rarity rarity = Rarity::Common;
    List<int> cardCounts;
    CarManufacturer carManufacturer = CarManufacturer::GENERIC;
    CarModel carModel = CarModel::GenericClassicMuscleCar;
    List<CarGroup> carGroups;         // races may ask for one
    std::string carDefaultThumbnail;  // address of a sprite
    std::string carLargeImage;        // address of a sprite
    bool isCarElectric = false;
    std::string assetReference;  // address of the template that is spawned
    Ref<CarSound_SO> carSoundSo;
    Ref<CarPerformanceProfile_SO> performanceProfile;
    bool isPlaceholder = false;  // it borrows another model's assets
    bool inGame = false;         // released; otherwise it is listed nowhere

    bool InGame() const { return inGame && !isPlaceholder; }

    std::string CarBrandString() const;
    std::string CarModelString() const;
    std::string FullCarName() const;  // brand and model, unless they are the same word
    std::string DisplayBrandName() const { return CarBrandString(); }
    std::string DisplayModelName() const { return CarModelString(); }
    std::string DisplayName() const override { return FullCarName(); }
    Ref<Sprite> CarBrandSmallLogo() const;
    Ref<Sprite> CarBrandBigLogo() const;
};
