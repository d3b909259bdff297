#include "ui/garage_store/customization/edited_car.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/customization_group.h"
#include "presentation/snapshots/customization_snapshot_manager.h"

Ref<CarDatabase_SO> EditedCar::Data() { return AllCarsDatabase_SO::Instance()->ActiveCarDatabase(); }

Ref<Transform> EditedCar::Place() {
    const Ref<CarDatabase_SO> car = Data();
    return car ? car->RuntimeTransform : nullptr;
}

Ref<CarCustomizationManager> EditedCar::Looks() {
    const Ref<Transform> place = Place();
    return place ? place->Get<CarCustomizationManager>() : nullptr;
}

Ref<CustomizationApplyManager_Base> EditedCar::ManagerOf(CustomizationType type) {
    const Ref<CarCustomizationManager> looks = Looks();
    const auto manager = looks ? looks->GetCustomizationApplyManager(type) : nullptr;
    return manager && manager->customizationGroup ? manager : nullptr;
}

void EditedCar::Preview(CustomizationApplyManager_Base& manager, const Ref<CustomizationItem>& item) {
    manager.ApplySelectedCustomization(item);
    UiHub::CustomizationApplied(Data(), item, manager.customizationType);
}

bool EditedCar::ShowSaved(const Ref<CustomizationApplyManager_Base>& manager) {
    if (!manager || !manager->carCustomizationManager) return false;  // the car has left its pad
    const Ref<CustomizationItem> saved = manager->customizationGroup->SavedCustomizationItem();
    if (!saved || saved == manager->LastAppliedItem) return false;
    manager->ApplySelectedCustomization(saved);
    return true;
}

void EditedCar::Save() {
    CustomizationSnapshotManager::NoteRestyled(*Data());
    AllCarsDatabase_SO::Instance()->SaveAtEndOfTheFrame();
}
