/*
 * Tells the save and asset system which members of a car, its upgrades and its customization
 * groups exist, and under which short keys they are stored. It also decides what counts as
 * untouched and how a car goes back to that state. A reset runs from the car down to each group
 * and from there to the group's items, while the authored items themselves stay in place.
 */
#include "cars/car_database.h"

DESCRIBE_ENUM(CarUnlockStatus, Locked, LockedButUnlockable, Unlocked);

DESCRIBE(UpgradeVariable) { Field("level", &UpgradeVariable::level).Saved("l"); }
DESCRIBE(CarUpgradeVariablesHolder) { Field("upgradeVariables", &CarUpgradeVariablesHolder::upgradeVariables).Saved("v"); }

DESCRIBE(CustomizationItemProperties) {
    Field("id", &CustomizationItemProperties::id).Saved();
    // The table of kinds below picks the class by this key, so it has to stand in every record,
    // also when the type is the default BodyColor.
    Field("customizationType", &CustomizationItemProperties::customizationType).Saved("l").AlwaysSaved();
    // Needs no save key: OwnProperties gives out only properties that are not static, so the
    // default of false already fits them.
    Field("isStatic", &CustomizationItemProperties::isStatic);
}
DESCRIBE(CustomColorCustomizationItemProperties) {}
DESCRIBE(DecalSlotCustomizationItemProperties) {}
DESCRIBE(ChangeTextCustomizationItemProperties) {
    Field("plateText", &ChangeTextCustomizationItemProperties::plateText).Saved("pt");
}
// The reference is there for its initializer, which registers the kinds at start-up. Several
// numbers share the colour class, so the number tells them apart, not the class.
[[maybe_unused]] static const Kinds& kinds = Kinds::Of<CustomizationItemProperties>()
                                                 .By({"l"})
                                                 .Add<CustomColorCustomizationItemProperties>({0})  // the body's colour
                                                 .Add<CustomColorCustomizationItemProperties>({1})  // calipers
                                                 .Add<CustomColorCustomizationItemProperties>({2})  // windows
                                                 .Add<DecalSlotCustomizationItemProperties>({3})
                                                 .Add<CustomColorCustomizationItemProperties>({4})  // rims
                                                 .Add<ChangeTextCustomizationItemProperties>({11});

DESCRIBE(CustomizationItem) {
    Field("customizationItemProperties", &CustomizationItem::customizationItemProperties);
    Property("ID", &CustomizationItem::ID).Saved("id");
    // The getter gives null for an authored item, whose properties come with the content; such an
    // item stores its id and lock status.
    Property("OwnProperties", &CustomizationItem::OwnProperties, &CustomizationItem::SetOwnProperties).Saved("cip");
    Field("lockStatus", &CustomizationItem::lockStatus).Saved("ls");
}
DESCRIBE(CustomizationGroup) {
    Field("itemList", &CustomizationGroup::itemList).Saved("l");
    // This default, the member's initial value and the tests for "-1" in IsDefault and
    // SetToDefaultValues must stay the same.
    Field("savedItemId", &CustomizationGroup::savedItemId).Saved("sv").Default("-1");
}
DESCRIBE(CarDatabase_SO) {
    Field("unlockStatus", &CarDatabase_SO::unlockStatus).Saved("cus");
    Field("initiallyUnlocked", &CarDatabase_SO::initiallyUnlocked);
    Field("carUpgradeVariablesHolder", &CarDatabase_SO::carUpgradeVariablesHolder).Saved("upg");
    Field("customizationGroupDict", &CarDatabase_SO::customizationGroupDict).Saved("cust");
    Field("unlockedDecals", &CarDatabase_SO::unlockedDecals).Saved("ud");
}

CustomizationItemProperties::~CustomizationItemProperties() = default;

// An empty map counts as default too, because all_of is true for an empty range. One entry with
// level 1 makes the whole holder count as changed.
bool CarUpgradeVariablesHolder::IsDefault() const {
    return std::all_of(upgradeVariables.begin(), upgradeVariables.end(),
                       [](const auto& entry) { return entry.second.IsDefault(); });
}

bool CustomizationGroup::IsDefault() const {
    return savedItemId == "-1" &&
           std::all_of(itemList.begin(), itemList.end(), [](const auto& item) { return item->IsDefault(); });
}

void CustomizationGroup::SetToDefaultValues() {
    savedItemId = "-1";
    // The player's own items go first, so the loop after it only locks those that stay. An item
    // without properties is not dynamic and stays as well.
    std::erase_if(itemList, [](const auto& item) { return item->IsDynamic(); });
    for (const auto& item : itemList) item->lockStatus = LockStatus::Locked;
}

void CarDatabase_SO::SetToDefaultValues() {
    unlockStatus = CarUnlockStatus::Locked;
    // Drops the entries altogether instead of setting their levels to 0; IsDefault is true either
    // way.
    carUpgradeVariablesHolder = {};
    for (auto& [type, group] : customizationGroupDict) group->SetToDefaultValues();
    unlockedDecals.clear();
}
