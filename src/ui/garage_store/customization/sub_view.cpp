/*
 * Ties a page to the active car's manager and group for one type, and answers purchases and
 * reverts. The car is looked up at each showing and then in each update until its looks are there,
 * after which derived pages are told through OnActiveCarChanged. Applied items pass through
 * OnItemApplied, which reports them to the rest of the screen. The subscriptions stay when the
 * page is hidden and end with the panel.
 */
#include "ui/garage_store/customization/sub_view.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/customization_group.h"
#include "ui/garage_store/customization/edited_car.h"

DESCRIBE(CustomizationSubViewManager) {
    FIELD(customizationType);
    FIELD(camState);
}
DESCRIBE(EmptyCustomizationSubViewManager) {}

void CustomizationSubViewManager::OnEnableInit() {
    CarHub::SetSelectedCustomizationFromMenuForCamera(camState);
    ViewManagerIuPdate::OnEnableInit();
    FollowActiveCar();
    // Each showing subscribes again, so the old handlers must go first or an event would be
    // handled twice.
    untilPanelCloses.Clear();
    untilPanelCloses.Add(UiHub::OnSetCustomizationItemToSavedItemByCustomizationType,
                         Bind<&CustomizationSubViewManager::SetCustomizationItemToSavedItemByCustomizationType>(this));
    untilPanelCloses.Add(UiHub::OnSetCustomizationItemToSavedItemFromPurchase,
                         Bind<&CustomizationSubViewManager::SetCustomizationItemToSavedItemFromPurchase>(this));
}

void CustomizationSubViewManager::UpdateInit(float deltaTime) {
    if (!carCustomizationManager) FollowActiveCar();
    ViewManagerIuPdate::UpdateInit(deltaTime);
}

void CustomizationSubViewManager::FollowActiveCar() {
    // The same car is taken up again only if its looks were not there yet.
    if (activeCar == EditedCar::Data() && carCustomizationManager) return;
    activeCar = EditedCar::Data();
    GetManagers();
    if (carCustomizationManager) OnActiveCarChanged();
}

void CustomizationSubViewManager::GetManagers() {
    carCustomizationManager = EditedCar::Looks();
    customizationApplyManager = EditedCar::ManagerOf(customizationType);
    customizationGroup = customizationApplyManager ? customizationApplyManager->customizationGroup : nullptr;
}

void CustomizationSubViewManager::OnCustomizationPanelClosed() { untilPanelCloses.Clear(); }

// What is being mixed is in no group: unlocked, it would make every further mixture free.
void CustomizationSubViewManager::SetCustomizationItemToSavedItemFromPurchase(Ref<CustomizationItem> item) {
    // Each page hears each purchase, and this check leaves it to the one whose group lists the
    // item.
    if (!customizationGroup || !customizationGroup->itemList.Contains(item)) return;
    OnItemPurchased(item);
    customizationGroup->savedItemId = item->ID();
    Apply(item);
}

void CustomizationSubViewManager::SetCustomizationItemToSavedItemByCustomizationType(CustomizationType type) {
    // The types are compared first, so a page does not put its saved item on the car for another
    // type. The manager is used only after ShowSaved has succeeded.
    if (type == customizationType && EditedCar::ShowSaved(customizationApplyManager))
        OnItemApplied(customizationApplyManager->LastAppliedItem);
}

void CustomizationSubViewManager::Apply(const Ref<CustomizationItem>& item) {
    // An item that is worn already is not reported again either, since OnItemApplied is skipped
    // too.
    if (item == customizationApplyManager->LastAppliedItem) return;
    customizationApplyManager->ApplySelectedCustomization(item);
    OnItemApplied(item);
}

void CustomizationSubViewManager::OnItemPurchased(const Ref<CustomizationItem>& item) { item->lockStatus = LockStatus::Unlocked; }

void CustomizationSubViewManager::OnItemApplied(const Ref<CustomizationItem>& item) {
    UiHub::CustomizationApplied(activeCar, item, customizationType);
}
