/*
 * Keeps the options of a car, which of them are owned and which one is worn, and describes what of
 * that goes into a save. A catalogue loads the authored options, stamps them with their type and
 * as static, and makes each car its own groups from them. The items in a group are new for each
 * car, while the properties they point to are shared. That static mark decides much here: options
 * without it count as made by the player, are saved with their properties and vanish when a group
 * returns to its defaults.
 */
#include "cars/looks/customization_group.h"

#include "foundation/currency/currency.h"

namespace {

// Only what the player made is saved whole; a save cannot replace an authored option.
Ref<CustomizationItemProperties> OwnProperties(const CustomizationItem& item) {
    return item.IsDynamic() ? item.customizationItemProperties : nullptr;
}
void SetOwnProperties(CustomizationItem& item, const Ref<CustomizationItemProperties>& properties) {
    // Accepted for an item that is still empty, as one built without properties is, or already the
    // player's. An authored item keeps the shared properties.
    if (properties && (item.IsDynamic() || !item.customizationItemProperties)) item.customizationItemProperties = properties;
}

}  // namespace

DESCRIBE(CustomizationItemProperties) {
    FIELD(id).Saved();
    FIELD(customizationType).Saved("l").AlwaysSaved();
    FIELD(isStatic);
    FIELD(isOnlyOriginalCustomization);
    FIELD(dependedCustomizationItem);
    FIELD(dynamicItemPrice);
}
DESCRIBE(CustomizationItem) {
    FIELD(customizationItemProperties);
    Property("ID", &CustomizationItem::ID).Saved("id");
    Property("OwnProperties", &OwnProperties, &SetOwnProperties).Saved("cip");
    FIELD(carClass);
    FIELD(priceOverride).MayBeEmpty();
    FIELD(lockStatus).Saved("ls");
    FIELD(alwaysUnlocked);
}
DESCRIBE(CustomizationGroup) {
    FIELD(itemList).Saved("l");
    FIELD(defaultItemId);
    FIELD(savedItemId).Saved("sv").Default(CustomizationGroup::kNone);
    FIELD(useDefaultValueOnAi);
}
DESCRIBE(CustomizationCatalogue) {
    FIELD(options);
    FIELD(free);
    FIELD(stockOnRivals);
}

bool CustomizationItem::Equals(const Ref<CustomizationItem>& other) const {
    if (!other) return false;
    const auto &mine = customizationItemProperties, &theirs = other->customizationItemProperties;
    // Two items without properties are equal too; otherwise the kind of option decides what counts
    // as the same.
    return mine == theirs || (mine && theirs && mine->Equals(*theirs));
}

std::string CustomizationItem::DisplayName() const {
    return customizationItemProperties ? customizationItemProperties->name : Object::DisplayName();
}

std::string CustomizationGroup::DefaultItemId() const {
    if (defaultItemId != kNone) return defaultItemId;
    // Without a named stock option the first in the list serves, so the order of the catalogue
    // matters.
    return itemList.empty() ? "" : itemList[0]->ID();
}

Ref<CustomizationItem> CustomizationGroup::GetCustomizationItemById(std::string_view id) const {
    for (const auto& item : itemList)
        if (item->customizationItemProperties && item->ID() == id) return item;
    return {};
}

std::string CustomizationGroup::NextFreeId() const {
    // Counting from the size is only a first guess. With the ids 1, 2 and 4 it tries 4, finds it
    // taken and returns 5.
    int number = itemList.Count() + 1;
    while (GetCustomizationItemById(std::to_string(number))) ++number;
    return std::to_string(number);
}

Ref<CustomizationItem> CustomizationGroup::AddUnlocked(const Ref<CustomizationItemProperties>& properties) {
    // The id is not checked here; the caller gives one that is new to the group, as from
    // NextFreeId.
    itemList.push_back(New<CustomizationItem>(properties));
    itemList.back()->lockStatus = LockStatus::Unlocked;
    return itemList.back();
}

bool CustomizationGroup::IsDefault() const {
    const std::string stock = DefaultItemId();
    // The stock option may be unlocked, because SetToDefaultValues leaves it so; an option that
    // the player made does not get this exemption.
    const auto isAsAuthored = [&](const auto& item) { return item->IsDefault() || (item->ID() == stock && !item->IsDynamic()); };
    return savedItemId == kNone && std::ranges::all_of(itemList, isAsAuthored);
}

void CustomizationGroup::SetToDefaultValues() {
    savedItemId = kNone;
    // Player-made options go first, so that the lookup of the stock option below can only find an
    // authored one.
    std::erase_if(itemList, [](const auto& item) { return item->IsDynamic() || !item->customizationItemProperties; });
    for (const auto& item : itemList) item->SetToDefaultValues();
    // Has to follow the loop, which locks everything that is not always unlocked.
    if (const auto stock = DefaultCustomizationItem()) stock->lockStatus = LockStatus::Unlocked;
}

void CustomizationCatalogue::OnLoaded() {
    for (const auto& [type, ofType] : options)
        for (const auto& option : ofType) {
            // The key of the map overrides whatever type the option itself carried.
            option->customizationType = type;
            // Without this mark the option would count as the player's, and SetToDefaultValues
            // would remove it from its group.
            option->isStatic = true;
            if (option->name.empty()) option->name = option->id;
        }
}

OrderedMap<CustomizationType, Ref<CustomizationGroup>> CustomizationCatalogue::MakeGroups(
    const OrderedMap<CustomizationType, std::string>& stock) const {
    OrderedMap<CustomizationType, Ref<CustomizationGroup>> groups;
    for (const auto& [type, ofType] : options) {
        const Ref<CustomizationGroup> group = groups[type] = New<CustomizationGroup>();
        for (const auto& option : ofType) {
            group->itemList.push_back(New<CustomizationItem>(option));
            group->itemList.back()->alwaysUnlocked = free.Contains(type) && free.At(type).Contains(option->id);
        }
        if (stock.Contains(type)) group->defaultItemId = stock.At(type);
        group->useDefaultValueOnAi = stockOnRivals.Contains(type);
        // Comes after the stock id and the alwaysUnlocked marks are set, as it derives the lock of
        // each item from them.
        group->SetToDefaultValues();
    }
    return groups;
}
