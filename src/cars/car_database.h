/*
 * Models what the player has made of a car: an unlock status, upgrade levels, and one
 * customization group for each type. A group holds items, and each item points to properties that
 * are either authored or made by the player. That difference decides what an item hands over for
 * saving and whether it outlives a reset. The IsDefault methods let a holder ask its parts whether
 * they differ from a fresh start.
 */
#pragma once

#include "foundation/save/saveable.h"
#include "foundation/types/cars.h"

enum class CarUnlockStatus { Locked, LockedButUnlockable, Unlocked };

// One line of a car's upgrades.
struct UpgradeVariable : IDefaultValueCheckForSave {
    float level = 0;
    bool IsDefault() const override { return level == 0; }
};
struct CarUpgradeVariablesHolder : IDefaultValueCheckForSave {
    OrderedMap<CarUpgradeType, UpgradeVariable> upgradeVariables;
    bool IsDefault() const override;
};

// What a customization option does. The kinds stand behind the number of their type.
class CustomizationItemProperties : public DataAsset {
public:
    std::string id;  // once in its group
    CustomizationType customizationType = CustomizationType::BodyColor;
    bool isStatic = false;  // authored, not made by the player
    // Pure virtual to keep the class abstract. It still needs its body in the .cpp, because the
    // destructors of derived classes call it.
    virtual ~CustomizationItemProperties() = 0;
};
// Leaves customizationType as it is, since this one class serves several types.
class CustomColorCustomizationItemProperties : public CustomizationItemProperties {};
class DecalSlotCustomizationItemProperties : public CustomizationItemProperties {
public:
    // Without this a new decal slot would carry the base's BodyColor and be read back as a colour.
    DecalSlotCustomizationItemProperties() { customizationType = CustomizationType::Decal; }
};
class ChangeTextCustomizationItemProperties : public CustomizationItemProperties {
public:
    ChangeTextCustomizationItemProperties() { customizationType = CustomizationType::LicensePlateText; }
    std::string plateText;
};

class CustomizationItem : public Object, public ISaveable, public IDefaultValueCheckForSave {
public:
    Ref<CustomizationItemProperties> customizationItemProperties;
    LockStatus lockStatus = LockStatus::Locked;

    // An item without properties answers with an empty id, so callers need not test for null.
    std::string ID() const override { return customizationItemProperties ? customizationItemProperties->id : ""; }
    // False without properties, so such an item is treated like an authored one.
    bool IsDynamic() const override { return customizationItemProperties && !customizationItemProperties->isStatic; }
    bool IsDefault() const override { return lockStatus == LockStatus::Locked; }
    // Only what the player made is saved whole.
    Ref<CustomizationItemProperties> OwnProperties() const { return IsDynamic() ? customizationItemProperties : nullptr; }
    void SetOwnProperties(const Ref<CustomizationItemProperties>& properties) { customizationItemProperties = properties; }
};

class CustomizationGroup : public Object, public IDefaultValueCheckForSave, public ISetToDefaultValues {
public:
    List<Ref<CustomizationItem>> itemList;
    std::string savedItemId = "-1";  // "-1": none is chosen
    bool IsDefault() const override;
    void SetToDefaultValues() override;
};

// A car that can be owned.
class CarDatabase_SO : public SaveableDataAsset {
public:
    CarUnlockStatus unlockStatus = CarUnlockStatus::Locked;
    bool initiallyUnlocked = false;
    CarUpgradeVariablesHolder carUpgradeVariablesHolder;
    OrderedMap<CustomizationType, Ref<CustomizationGroup>> customizationGroupDict;
    List<std::string> unlockedDecals;  // ids

    // The authored flag wins over the saved status: a car with initiallyUnlocked set and a stored
    // Locked is still Unlocked.
    CarUnlockStatus UnlockStatus() const { return initiallyUnlocked ? CarUnlockStatus::Unlocked : unlockStatus; }
    // LockedButUnlockable already counts as changed. A car with initiallyUnlocked set is never
    // default, not even after a reset.
    bool IsDefault() const override { return UnlockStatus() == CarUnlockStatus::Locked; }
    void SetToDefaultValues() override;
};
