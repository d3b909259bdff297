/*
 * Holds the livery being edited or waiting in the cart, and links the decal editor to the active
 * car's saved data and its painter. Editing starts from CopyToEdit, Show puts a livery on the car,
 * and Keep writes it back and saves. The cart state is static and shared by all callers, so it
 * stays until Clear resets the slot and its item.
 */
#include "ui/garage_store/decals/decal_cart_state.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/customization_group.h"
#include "cars/looks/customization_options.h"
#include "cars/paint/car_decal_manager.h"
#include "cars/paint/decals.h"
#include "ui/garage_store/customization/edited_car.h"

const Ref<CustomizationItem>& DecalCartState::GetCartItem(const Ref<DecalSlotCustomizationItemProperties>& slot,
                                                          CarClass carClass) {
    // The same slot gets the same item again, so repeated calls do not make new cart entries;
    // carClass is then ignored. The result refers to the static itself and becomes null after
    // Clear.
    if (slot == Slot && CartItem) return CartItem;
    Slot = slot;
    CartItem = New<CustomizationItem>(slot);
    CartItem->carClass = carClass;
    return CartItem;
}

void DecalCartState::Clear() {
    Slot = nullptr;
    CartItem = nullptr;
}

void DecalCartState::DropFromCart() {
    // The pending check has to come before Clear, which empties the slot it reads.
    if (HasPending()) UiHub::TryToAddCustomizationItemToCart(EditedLivery::SavedItem());
    Clear();
}

Ref<CarDecalManager> EditedLivery::Painter() {
    const Ref<Transform> car = EditedCar::Place();
    return car ? car->GetInChildren<CarDecalManager>() : nullptr;
}

Ref<CustomizationItem> EditedLivery::SavedItem() {
    const CustomizationGroup& liveries = *EditedCar::Data()->customizationGroupDict.At(CustomizationType::Decal);
    const Ref<CustomizationItem> saved = liveries.SavedCustomizationItem();
    return saved ? saved : liveries.DefaultCustomizationItem();
}

Ref<DecalSlotCustomizationItemProperties> EditedLivery::Saved() {
    return SavedItem()->PropertiesAs<DecalSlotCustomizationItemProperties>();
}

Ref<CustomizationItem> EditedLivery::Item() { return DecalCartState::EditedItem ? DecalCartState::EditedItem : SavedItem(); }

Ref<DecalSlotCustomizationItemProperties> EditedLivery::CopyToEdit() {
    // The clone lets changes be given up without touching the stored livery.
    return Item()->PropertiesAs<DecalSlotCustomizationItemProperties>()->GetClone();
}

void EditedLivery::Keep(const Ref<DecalSlotCustomizationItemProperties>& livery) {
    // Fetched before EditedItem is emptied below; afterwards Item() would return the saved livery
    // instead.
    const Ref<CustomizationItem> item = Item();
    item->customizationItemProperties = livery;
    // Only a livery that was not yet the saved one changes savedItemId and is announced. Otherwise
    // just the properties of the saved item are replaced.
    if (std::exchange(DecalCartState::EditedItem, nullptr)) {
        EditedCar::Data()->customizationGroupDict.At(CustomizationType::Decal)->savedItemId = item->ID();
        UiHub::CustomizationApplied(EditedCar::Data(), item, CustomizationType::Decal);
    }
    EditedCar::Save();
}

void EditedLivery::Show(const Ref<DecalSlotCustomizationItemProperties>& livery) {
    const Ref<CarDecalManager> painter = Painter();
    if (!painter) return;
    painter->SelectedDecalData = nullptr;
    painter->SetSlot(livery);
}

bool EditedLivery::IsFull() {
    // Counts the decals on the painter, including unsaved ones, so the car must be in place.
    return Painter()->SlotData()->decalList.Count() >= DecalSlotCustomizationItemProperties::kMostDecals;
}

bool EditedLivery::Owns(const Decal_SO& decal) {
    // Paid decals are recorded in the car's own data, so one unlocked for this car is not thereby
    // owned for another.
    return decal.lockStatus == LockStatus::Unlocked || EditedCar::Data()->unlockedDecals.Contains(decal.id);
}
