#pragma once

#include "engine/core/object.h"
#include "foundation/types/cars.h"

class CarDecalManager;
class CustomizationItem;
class DecalSlotCustomizationItemProperties;
class Decal_SO;

// The livery that was edited and waits in the cart until its decals are paid for. It outlives the editor's views.
class DecalCartState {
public:
    [[clang::no_destroy]] static inline Ref<DecalSlotCustomizationItemProperties> Slot;
    [[clang::no_destroy]] static inline Ref<CustomizationItem> CartItem;
    // The livery that is edited, while another one is saved: it takes that one's place when a change is kept.
    [[clang::no_destroy]] static inline Ref<CustomizationItem> EditedItem;
    static inline bool IsEditorOpen = false;
    static inline bool ReturnToHub = false;  // the editor was just left: the list of liveries is only passed through

    static bool HasPending() { return static_cast<bool>(Slot); }
    static const Ref<CustomizationItem>& GetCartItem(const Ref<DecalSlotCustomizationItemProperties>& slot, CarClass carClass);
    static void Clear();
    static void DropFromCart();  // and Clear
};

// The decals of the active car.
class EditedLivery {
public:
    static Ref<CarDecalManager> Painter();
    static Ref<CustomizationItem> SavedItem();
    static Ref<CustomizationItem> Item();  // the one to edit
    static Ref<DecalSlotCustomizationItemProperties> Saved();
    static Ref<DecalSlotCustomizationItemProperties> CopyToEdit();
    static void Keep(const Ref<DecalSlotCustomizationItemProperties>& livery);  // saves the edited one
    static void Show(const Ref<DecalSlotCustomizationItemProperties>& livery);  // with no decal selected
    static bool IsFull();
    static bool Owns(const Decal_SO& decal);
};
