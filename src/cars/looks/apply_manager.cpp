/*
 * Runs the part of a customization change that all apply managers share, leaving the visible work
 * to SetCustomizationVisualChangesToCar. The owner initialises a manager once with its car and
 * group; after that an option is applied, directly or from the saved state, together with its
 * companions in other managers. IsApplyOnProgress stays true until OnLoaded, and a manager with a
 * dependency holds back while that one is busy. The dependency's CustomizationLoaded event then
 * starts the held change.
 */
#include "cars/looks/apply_manager.h"

#include "cars/looks/car_customization_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/paint/car_material_name.h"
#include "engine/objects/transform.h"

using ApplyManager = CustomizationApplyManager_Base;

DESCRIBE(CustomizationApplyManager_Base) {
    FIELD(hasDependency);
    FIELD(dependencyCustomizationType);
}

namespace {

// Companions of a type that the car does not offer are left out.
void ForEachCompanion(const CarCustomizationManager& car, const Ref<CustomizationItem>& item, auto use) {
    if (!item || !item->customizationItemProperties) return;
    for (const auto& companion : item->customizationItemProperties->dependedCustomizationItem) {
        if (!companion || !companion->customizationItemProperties) continue;
        const auto manager = car.GetCustomizationApplyManager(companion->customizationItemProperties->customizationType);
        // A manager that is not initialised yet is passed over, so during the first reset
        // companions later in the order are not touched; they get their own saved option when
        // their turn comes.
        if (manager && manager->isInited) use(*manager, companion);
    }
}

}  // namespace

void ApplyManager::DealWithFirstInit(Transform* car, const Ref<CustomizationGroup>& group) {
    if (isInited) return;
    carTransform = car;
    customizationGroup = group;
    FirstInit();
    ListenToDependency();
    isInited = true;
}

void ApplyManager::FirstInit() {
    // Looked up once, so the owner must have listed its managers before the first initialisation.
    if (hasDependency)
        dependencyManagerBeforeLoad = carCustomizationManager->GetCustomizationApplyManager(dependencyCustomizationType);
    FindMaterialsAndSceneObjects();
}

void ApplyManager::OnEnableInit() { ListenToDependency(); }
void ApplyManager::OnDisableInit() { CustomizationLoaded.Clear(); }

void ApplyManager::ListenToDependency() {
    if (!dependencyManagerBeforeLoad) return;
    // The first enabling gets here twice, through DealWithFirstInit and OnEnableInit; removing the
    // handler first keeps it from being subscribed twice.
    dependencyManagerBeforeLoad->CustomizationLoaded -= Bind<&ApplyManager::OnDependencyLoaded>(this);
    dependencyManagerBeforeLoad->CustomizationLoaded += Bind<&ApplyManager::OnDependencyLoaded>(this);
}

void ApplyManager::OnDependencyLoaded() {
    if (LastAppliedItem) SetCustomizationVisualChangesToCar(LastAppliedItem);
}

void ApplyManager::ApplySelectedCustomization(const Ref<CustomizationItem>& item) {
    const CarCustomizationManager& car = *carCustomizationManager;
    // Must run while LastAppliedItem is still the old option: its companions go back to their
    // saved options before the new option's companions are applied over them.
    ForEachCompanion(car, LastAppliedItem, [](ApplyManager& other, const auto&) { other.ResetToSavedCustomization(); });
    IsApplyOnProgress = true;
    LastAppliedItem = item;
    ForEachCompanion(car, item, [](ApplyManager& other, const auto& companion) { other.ApplySelectedCustomization(companion); });
    ApplyUnlessWaiting();
}

void ApplyManager::ApplyLastSavedCustomization() {
    if (!LastAppliedItem) return;
    IsApplyOnProgress = true;
    ApplyUnlessWaiting();
}

void ApplyManager::ApplyUnlessWaiting() {
    // The option stays in LastAppliedItem and the progress flag stays up; OnDependencyLoaded
    // applies it once the dependency is done.
    if (dependencyManagerBeforeLoad && dependencyManagerBeforeLoad->IsApplyOnProgress) return;
    SetCustomizationVisualChangesToCar(LastAppliedItem);
}

void ApplyManager::ResetToSavedCustomization() {
    Ref<CustomizationItem> item = customizationGroup->SavedCustomizationItem();
    if (!item) item = customizationGroup->DefaultCustomizationItem();
    // With neither a saved nor a stock option there is nothing to show, but the owner still counts
    // this manager and would otherwise wait for its timeout.
    if (item) ApplySelectedCustomization(item);
    else carCustomizationManager->ReportLoaded(this);
}

void ApplyManager::OnLoaded() {
    IsApplyOnProgress = false;
    ReflectionContent::MarkChanged();
    carCustomizationManager->ReportLoaded(this);
    CustomizationLoaded();
}
