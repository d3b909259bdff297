/*
 * Fills a page with one toggle for each listed item of the car's group and keeps the selected one
 * equal to what the car wears. A click saves an owned item and applies it; a locked one is only
 * tried on, and what is newly applied is offered to the cart. Toggles come from a pool, are added
 * when items appear, and go back when the car changes or the panel closes. The grouped page sorts
 * them under holders, and the smoke page also runs particles and turns the rear wheels.
 */
#include "ui/garage_store/customization/toggle_sub_views.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/looks/customization_options.h"
#include "engine/particles/particle_system.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "presentation/car_references.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/garage_store/customization/customization_toggle.h"
#include "ui/garage_store/customization/edited_car.h"

DESCRIBE(CustomizationSubViewWithToggleManager) {
    FIELD(customizationToggle);
    FIELD(toggleParentTransform);
    FIELD(toggleGroup);
    FIELD(itemShowFilter);
}
DESCRIBE(CustomizationGroupedSubViewManager) {
    FIELD(holders);
    FIELD(delimiters);
}
DESCRIBE(BodyColorCustomizationSubViewManager) {}
DESCRIBE(SmokeColorCustomizationSubViewManager) {
    FIELD(xAngle);
    FIELD(yAngle);
    FIELD(zAngle);
}

// Other pages may have written a plate or mixed a paint since this one was last shown.
void CustomizationSubViewWithToggleManager::OnEnableInit() {
    CustomizationSubViewManager::OnEnableInit();
    // The base call clears this list, so the handler has to be added after it.
    untilPanelCloses.Add(UiHub::OnCustomizationApplied,
                         Bind<&CustomizationSubViewWithToggleManager::OnCustomizationApplied>(this));
    // Existing toggles are refreshed here; items that came in the meantime get theirs from the
    // next call.
    for (const auto& toggle : CustomizationToggleList) toggle->SetCustomizationItemUI();
    CreateToggleButtons();
    RevealApplied();
}

void CustomizationSubViewWithToggleManager::RevealApplied() const {
    const Toggle* applied = toggleGroup->Active();
    const Ref<ScrollView> strip = applied ? applied->GetInParents<ScrollView>() : nullptr;
    if (!strip) return;
    // New toggles have no final place until the layout has run, and Reveal needs that place.
    Layout::RebuildNow(*strip->content);
    strip->Reveal(applied->Place());
}

void CustomizationSubViewWithToggleManager::OnActiveCarChanged() {
    // CreateToggleButtons only adds, so the toggles of the previous car would stay among the new
    // ones.
    DestroyToggleButtons();
    CreateToggleButtons();
}

void CustomizationSubViewWithToggleManager::OnCustomizationPanelClosed() {
    // The base call ends the subscriptions first. An applied event raised by ShowSaved would
    // otherwise reach SelectApplied while customizationApplyManager is empty.
    CustomizationSubViewManager::OnCustomizationPanelClosed();
    EditedCar::ShowSaved(std::exchange(customizationApplyManager, nullptr));
    DestroyToggleButtons();
    // Forgetting the car makes the next showing fetch the managers again, even if the car is the
    // same.
    activeCar = nullptr;
    customizationGroup = nullptr;
}

bool CustomizationSubViewWithToggleManager::IsListed(const Ref<CustomizationItem>& item) const {
    using enum CustomizationItemShowFilter;
    // Without All, the item's own kind must equal the filter: a dynamic item fails under Static.
    const bool passes = itemShowFilter == All || itemShowFilter == (item->IsDynamic() ? Dynamic : Static);
    return passes && item->customizationItemProperties && customizationToggle->CanShow(item);
}

Ref<CustomizationToggle> CustomizationSubViewWithToggleManager::ToggleOf(const Ref<CustomizationItem>& item) const {
    const auto found = std::ranges::find(CustomizationToggleList, item, [](const auto& toggle) { return toggle->Item(); });
    return found == CustomizationToggleList.end() ? nullptr : *found;
}

void CustomizationSubViewWithToggleManager::CreateToggleButtons() {
    // An empty group means that the car lacks this type, and the manager used below is empty too.
    if (!customizationGroup) return;
    const Ref<CustomizationItem> stock = customizationGroup->DefaultCustomizationItem();
    for (const auto& item : customizationGroup->itemList) {
        // Items that have a toggle are skipped, so this can be called again whenever the group may
        // have grown.
        if (!IsListed(item) || ToggleOf(item)) continue;
        const auto fill = [&](CustomizationToggle& made) {
            made.Init(item, toggleGroup, Bind<&CustomizationSubViewWithToggleManager::OnApplyCustomizationItem>(this),
                      item == customizationApplyManager->LastAppliedItem, item == stock);
        };
        CustomizationToggleList.push_back(
            ElementBaseInstantiationHelper::InstantiateElementBaseOnPool(customizationToggle, fill, GetParent(*item), true));
        // The stock item goes to the front of its own parent, wherever it stands in the group.
        if (item == stock) CustomizationToggleList.back()->transform->SetAsFirstSibling();
    }
    SelectApplied();
}

void CustomizationSubViewWithToggleManager::DestroyToggleButtons() {
    // The list is emptied before the toggles go back to the pool, so no search finds one that is
    // being returned.
    for (const auto& toggle : std::exchange(CustomizationToggleList, {}))
        ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(toggle, true);
}

// A film that was mixed and bought on this page has come to the options, or has changed there.
void CustomizationSubViewWithToggleManager::OnCustomizationApplied(Ref<CarDatabase_SO>, Ref<CustomizationItem> item,
                                                                   CustomizationType) {
    if (const auto toggle = ToggleOf(item)) toggle->SetCustomizationItemUI();
    // A hidden page only moves its selection; OnEnableInit makes the missing toggles later.
    // CreateToggleButtons selects as well, so both ways end alike.
    if (Enabled) CreateToggleButtons();
    else SelectApplied();
}

void CustomizationSubViewWithToggleManager::SelectApplied() {
    // The callback is left out because this only mirrors the car. With it, selecting would apply
    // and save the item again.
    for (const auto& toggle : CustomizationToggleList)
        toggle->SetToggleSelectedStatusWithoutCallback(toggle->Item() == customizationApplyManager->LastAppliedItem);
}

void CustomizationSubViewWithToggleManager::OnApplyCustomizationItem(Ref<CustomizationItem> item) {
    // Saving does not depend on Apply, which returns early for a worn item: a click on an owned
    // item that is already on the car still saves it.
    if (item->lockStatus == LockStatus::Unlocked) {
        customizationGroup->savedItemId = item->ID();
        EditedCar::Save();
    }
    Apply(item);
}

void CustomizationSubViewWithToggleManager::OnItemPurchased(const Ref<CustomizationItem>& item) {
    // The base call unlocks the item, and only then can the toggle show it as owned.
    CustomizationSubViewManager::OnItemPurchased(item);
    if (const auto toggle = ToggleOf(item)) toggle->ShowOwnership();
}

void CustomizationSubViewWithToggleManager::OnItemApplied(const Ref<CustomizationItem>& item) {
    CustomizationSubViewManager::OnItemApplied(item);
    // A return to the saved item comes through here too, so the cart is offered that item in place
    // of the one tried on.
    UiHub::TryToAddCustomizationItemToCart(item);
}

// --- in groups ---

void CustomizationGroupedSubViewManager::OnActiveCarChanged() {
    CustomizationSubViewWithToggleManager::OnActiveCarChanged();
    ShowHideSceneObjects();
}

void CustomizationGroupedSubViewManager::ShowHideSceneObjects() {
    bool anyBefore = false;
    // The group number is the index into holders, so their order must follow the values of
    // GetGroupEnum. Each delimiter belongs to the holder after it, which takes one delimiter fewer
    // than holders.
    for (int group = 0; group < holders.Count(); ++group) {
        const auto belongs = [&](const auto& item) { return GetGroupEnum(*item) == group; };
        const bool shown = customizationGroup && std::ranges::any_of(customizationGroup->itemList, belongs);
        holders[group]->object->SetActive(shown);
        // A delimiter needs a filled group on both sides. If groups 0 and 2 have items and 1 has
        // none, the first delimiter is off and the second on.
        if (group > 0) delimiters[group - 1]->SetActive(shown && anyBefore);
        anyBefore |= shown;
    }
}

int BodyColorCustomizationSubViewManager::GetGroupEnum(const CustomizationItem& item) const {
    const auto preset = item.PropertiesAs<ColorCustomizationItemProperties>();
    const auto finish = preset ? preset->MaterialPropertiesSo() : nullptr;
    // An item without a preset or a finish is placed with the metallic ones.
    return static_cast<int>(finish ? finish->colorMaterialType : ColorMaterialType::METALLIC);
}

// --- tyre smoke ---

void SmokeColorCustomizationSubViewManager::OnEnableInit() {
    CustomizationSubViewWithToggleManager::OnEnableInit();
    // Showing the page again for the same car does not call OnActiveCarChanged, so the smoke that
    // was stopped on hiding is started here.
    StartSmoke();
}

void SmokeColorCustomizationSubViewManager::OnDisableInit() {
    CustomizationSubViewWithToggleManager::OnDisableInit();
    EnableSmokeParticles(false);
}

void SmokeColorCustomizationSubViewManager::OnActiveCarChanged() {
    CustomizationSubViewWithToggleManager::OnActiveCarChanged();
    const auto parts = carCustomizationManager->Get<CarReferenceHolderOnCarPrefab>();
    wheelSmokeTireParticlesInGarageForSmokeColor = parts->WheelSmokeTireParticlesInGarageForSmokeColor;
    wheelSmokeMainParticlesInGarageForSmokeColor = parts->WheelSmokeMainParticlesInGarageForSmokeColor;
    // The wheels of the previous car must not be turned any further.
    rearWheelModels.clear();
    for (const auto& pivot : parts->RearWheelPivots) rearWheelModels.push_back(pivot->Child(0));
    StartSmoke();
}

void SmokeColorCustomizationSubViewManager::UpdateInit(float deltaTime) {
    CustomizationSubViewWithToggleManager::UpdateInit(deltaTime);
    // The rotation is scaled by the frame time: an angle of 180 and a frame of 0.02 seconds turn
    // the wheel by 3.6. A wheel model may be gone since it was collected, hence the check.
    for (const auto& wheel : rearWheelModels)
        if (wheel) wheel->Rotate(Vector3{xAngle, yAngle, zAngle} * deltaTime);
}

void SmokeColorCustomizationSubViewManager::StartSmoke() {
    // The car may not be there yet when the page is shown; OnActiveCarChanged then calls this
    // again.
    if (!carCustomizationManager) return;
    EnableSmokeParticles(true);
    SetMaxParticle(wheelSmokeTireParticlesInGarageForSmokeColor, 100);
    SetMaxParticle(wheelSmokeMainParticlesInGarageForSmokeColor, 30);
}

void SmokeColorCustomizationSubViewManager::EnableSmokeParticles(bool on) {
    for (const auto& smoke : wheelSmokeTireParticlesInGarageForSmokeColor)
        if (smoke) smoke->object->SetActive(on);
}

void SmokeColorCustomizationSubViewManager::SetMaxParticle(const List<Ref<ParticleSystem>>& systems, int count) {
    // One number is both the cap and the rate, so the tyre systems get 100 for each and the main
    // ones 30.
    for (const auto& smoke : systems) {
        smoke->maxParticles = count;
        smoke->rate = static_cast<float>(count);
    }
}
