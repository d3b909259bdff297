// A car has a group for each type of customization that it offers: the options, which are owned, and which one it wears.
#pragma once

#include "cars/catalogue/dynamic_item_price.h"
#include "foundation/save/saveable.h"

class CustomizationItem;

// What an option does; customization_options.h has the kinds. Authored ones are shared by all cars.
class CustomizationItemProperties : public DataAsset {
public:
    std::string id;  // once in its group
    CustomizationType customizationType = CustomizationType::BodyColor;
    bool isStatic = false;                                   // authored, not made by the player
    bool isOnlyOriginalCustomization = false;                // goes only with the stock options of the other types
    List<Ref<CustomizationItem>> dependedCustomizationItem;  // options of other types that are applied with it
    CustomizationItemDynamicItemPrice dynamicItemPrice;

    Ref<Currency> GetPrice(CarClass carClass) const { return dynamicItemPrice.GetCurrency(carClass); }
    virtual const std::string& ThumbnailImage() const = 0;  // address of a sprite; colours have none, and throw
    virtual bool Equals(const CustomizationItemProperties& other) const { return this == &other; }
};

// An option on one car.
class CustomizationItem : public Object, public ISaveable, public IDefaultValueCheckForSave, public ISetToDefaultValues {
public:
    explicit CustomizationItem(const Ref<CustomizationItemProperties>& properties = {})
        : customizationItemProperties(properties) {}

    Ref<CustomizationItemProperties> customizationItemProperties;
    CarClass carClass = CarClass::D;  // whose price holds
    Ref<Currency> priceOverride;
    LockStatus lockStatus = LockStatus::Locked;
    bool alwaysUnlocked = false;

    template <class Kind>
    Ref<Kind> PropertiesAs() const {
        return customizationItemProperties.As<Kind>();
    }
    Ref<Currency> Price() const { return priceOverride ? priceOverride : customizationItemProperties->GetPrice(carClass); }
    bool Equals(const Ref<CustomizationItem>& other) const;  // it does the same
    std::string DisplayName() const override;

    std::string ID() const override { return customizationItemProperties ? customizationItemProperties->id : ""; }
    bool IsDynamic() const override { return customizationItemProperties && !customizationItemProperties->isStatic; }
    bool IsDefault() const override { return lockStatus == LockStatus::Locked; }
    void SetToDefaultValues() override { lockStatus = alwaysUnlocked ? LockStatus::Unlocked : LockStatus::Locked; }
};

class CustomizationGroup : public Object, public IDefaultValueCheckForSave, public ISetToDefaultValues {
public:
    static constexpr const char* kNone = "-1";

    List<Ref<CustomizationItem>> itemList;  // in the order in which they are shown
    std::string defaultItemId = kNone;      // the stock option; none: the first
    std::string savedItemId = kNone;        // none: the stock option
    bool useDefaultValueOnAi = false;       // rivals keep the stock option

    std::string DefaultItemId() const;
    std::string SavedItemId() const { return savedItemId == kNone ? DefaultItemId() : savedItemId; }
    Ref<CustomizationItem> GetCustomizationItemById(std::string_view id) const;
    Ref<CustomizationItem> DefaultCustomizationItem() const { return GetCustomizationItemById(DefaultItemId()); }
    Ref<CustomizationItem> SavedCustomizationItem() const { return GetCustomizationItemById(SavedItemId()); }

    std::string NextFreeId() const;  // for what the player makes
    Ref<CustomizationItem> AddUnlocked(const Ref<CustomizationItemProperties>& properties);

    bool IsDefault() const override;
    void SetToDefaultValues() override;  // what the player made is gone, and only the stock option is owned
};

// The options that cars offer. Each car makes groups of its own from them.
class CustomizationCatalogue : public DataAsset {
public:
    OrderedMap<CustomizationType, List<Ref<CustomizationItemProperties>>> options;  // they get their type from here
    OrderedMap<CustomizationType, List<std::string>> free;                          // ids that everybody owns
    List<CustomizationType> stockOnRivals;

    // With the stock options named, where they are not the first.
    OrderedMap<CustomizationType, Ref<CustomizationGroup>> MakeGroups(
        const OrderedMap<CustomizationType, std::string>& stock) const;
    void OnLoaded() override;
};
