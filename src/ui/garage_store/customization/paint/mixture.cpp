/*
 * Keeps an editable paint, tmp, beside a copy of what the car has saved, and lets the comparison
 * of the two decide what is offered to car and cart. Begin has to find a manager before the other
 * steps may run, because they use applyManager, tmp and saved unchecked. Edits are written
 * straight into tmp, Offer shows them, and Keep or Revert makes tmp and saved equal again.
 */
#include "ui/garage_store/customization/paint/mixture.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/looks/customization_options.h"
#include "cars/paint/custom_color.h"
#include "cars/paint/custom_paint.h"
#include "ui/garage_store/customization/edited_car.h"

void Mixture::Begin(CustomizationType type, const std::string& customItemId) {
    applyManager = EditedCar::ManagerOf(type);
    if (!applyManager) return;
    tmp = Paint::CreateInstance(customItemId, type);
    tmpItem = New<CustomizationItem>(tmp);
    tmpItem->carClass = EditedCar::Data()->CarClass();
    // ToCustomColor reads the id and type from tmp, so tmp must exist by now.
    defaults = ToCustomColor(applyManager->customizationGroup->DefaultCustomizationItem());
    FollowCar();
}

// The exchange empties applyManager before ShowSaved runs, so the mixture already counts as ended
// during that call.
void Mixture::End() { EditedCar::ShowSaved(std::exchange(applyManager, nullptr)); }

Ref<Mixture::Paint> Mixture::ToCustomColor(const Ref<CustomizationItem>& item) const {
    const Ref<Paint> paint = Paint::CreateInstance(tmp->id, tmp->customizationType);
    if (!item) return paint;
    if (const auto mixed = item->PropertiesAs<Paint>()) paint->CopyFrom(*mixed);
    const auto preset = item->PropertiesAs<ColorCustomizationItemProperties>();
    // A preset without a colour leaves the fresh paint as it was created.
    if (!preset || !preset->colorAndMaterial.colorSO) return paint;
    if (paint->customizationType == CustomizationType::Window) WindowTintFilm::SetFromStockColor(*paint, preset->GetColor());
    else paint->mainColor.SetFromRGBColor(preset->GetColor().WithAlpha(1));
    return paint;
}

bool Mixture::IsChanged() const { return !tmp->Equals(*saved); }

void Mixture::Offer() {
    const Ref<CustomizationItem> shown = IsChanged() ? tmpItem : applyManager->customizationGroup->SavedCustomizationItem();
    EditedCar::Preview(*applyManager, shown);
    UiHub::TryToAddCustomizationItemToCart(shown);
}

void Mixture::Revert() {
    tmp->CopyFrom(*saved);
    Offer();
}

void Mixture::FollowCar() {
    saved = ToCustomColor(applyManager->customizationGroup->SavedCustomizationItem());
    // While the car wears tmpItem, tmp already holds what is shown and is left alone.
    if (applyManager->LastAppliedItem != tmpItem) tmp->CopyFrom(*ToCustomColor(applyManager->LastAppliedItem));
}

// A group has one mixture, which each purchase replaces.
void Mixture::Keep() {
    CustomizationGroup& group = *applyManager->customizationGroup;
    Ref<CustomizationItem> kept = group.GetCustomizationItemById(tmp->id);
    // An item found under this id but without a mixed paint counts as absent.
    if (!kept || !kept->PropertiesAs<Paint>()) kept = group.AddUnlocked(Paint::CreateInstance(tmp->id, tmp->customizationType));
    kept->PropertiesAs<Paint>()->CopyFrom(*tmp);
    group.savedItemId = kept->ID();
    saved->CopyFrom(*tmp);
    EditedCar::Preview(*applyManager, kept);
}
