#pragma once

#include "cars/catalogue/car_identity.h"
#include "foundation/holders/buyable.h"
#include "foundation/types/cars.h"

class CarModel_SO;
class CarUpgradeVariablesHolder;
class CustomizationCatalogue;
class CustomizationGroup;
class Sprite;
class Transform;

enum class CarUnlockStatus { Locked, LockedButUnlockable, Unlocked };
enum class StarUpStatus { STARUP_READY, STARUP_NOT_READY, MAX_OUT };

// A car that can be owned: its model and price, and what the player has made of it. Races work on copies.
class CarDatabase_SO : public Buyable {
public:
    CarDatabase_SO();

    Ref<CarModel_SO> carModelSO;
    Ref<Currency> currency;          // its price; prizes have none
    bool initiallyUnlocked = false;  // owned from the start
    int requiredCardsToUnlock = 0;
    std::string unlockConditionDescription;
    bool noSpoilerCatalogue = false;
    Ref<CustomizationCatalogue> customizationCatalogue;       // the groups are made of it on loading
    OrderedMap<CustomizationType, std::string> stockOptions;  // ids, where they are not the catalogue's first

    // Saved
    CarUnlockStatus unlockStatus = CarUnlockStatus::Locked;  // ask UnlockStatus()
    Ref<CarUpgradeVariablesHolder> carUpgradeVariablesHolder;
    OrderedMap<CustomizationType, Ref<CustomizationGroup>> customizationGroupDict;
    List<std::string> unlockedDecals;  // ids

    // Of the running game
    int cardCount = 0;
    int starsEarned = 0;
    Ref<Transform> RuntimeTransform;  // of the car object that was enabled last
    Ref<Sprite> CarThumbnail;         // the player's own picture of it, if there is one

    // The model's; without one D, GENERIC and the first model.
    ::CarClass CarClass() const;
    CarManufacturer Manufacturer() const;
    ::CarModel CarModel() const;
    bool InGame() const;
    std::string CarManufacturerName() const;
    std::string GetDisplayName() const;
    std::string CarName() const { return GetDisplayName(); }
    const std::string& CarDefaultThumbnail() const;  // addresses of sprites
    const std::string& CarLargeImage() const;
    std::string GetImageSavePath() const;  // of the thumbnail's file
    Ref<Currency> Price() const override { return currency; }
    bool HasSpoilerCatalogue() const;

    CarUnlockStatus UnlockStatus() const { return initiallyUnlocked ? CarUnlockStatus::Unlocked : unlockStatus; }
    bool IsUnlocked() const { return UnlockStatus() == CarUnlockStatus::Unlocked; }
    bool IsUnlockable() const { return UnlockStatus() != CarUnlockStatus::Locked || cardCount >= requiredCardsToUnlock; }
    void AddCards(int amount);
    bool Unlock();  // when it is unlockable; no cards are used up
    void UnlockDirect() { unlockStatus = CarUnlockStatus::Unlocked; }
    StarUpStatus GetStarUpStatus() const { return StarUpStatus::STARUP_NOT_READY; }
    bool GetIsBodyColorFeatureLocked(BodyColorFeature) const { return false; }

    // Copies are never saved, and nothing done to them reaches the original.
    Ref<CarDatabase_SO> Clone(bool resetToDefaults) const;  // without upgrades in either case
    Ref<CarDatabase_SO> CloneForRace() const;               // with bought upgrades and looks, without stars and parts

    bool IsDefault() const override;
    void SetToDefaultValues() override;
    void OnLoaded() override;
};
