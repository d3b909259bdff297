/*
 * Turns four sliders into a window film and keeps them in step with what the car wears. A moved
 * slider rewrites the mixture and offers it to car and cart, while a preset applied elsewhere
 * flows back from the car into the sliders. The mixture outlives the hiding of the page and ends
 * when the customization panel closes.
 */
#include "ui/garage_store/customization/paint/window_tint.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/paint/custom_color.h"
#include "engine/ui/button.h"
#include "engine/ui/graphic.h"
#include "engine/ui/slider.h"
#include "ui/garage_store/customization/edited_car.h"

DESCRIBE(WindowTintSlidersController) {
    FIELD(customItemId);
    FIELD(hueSlider);
    FIELD(saturationSlider);
    FIELD(tintSlider);
    FIELD(chromeSlider);
    FIELD(saturationBackground).MayBeEmpty();
    FIELD(resetButton).MayBeEmpty();
}

void WindowTintSlidersController::FirstInit() {
    ElementBase::FirstInit();
    for (const Ref<Slider>& slider : {hueSlider, saturationSlider, tintSlider, chromeSlider}) {
        // The range comes before the handler, so a value that it shifts cannot be taken for the
        // player's.
        slider->SetRange(0, 1);
        slider->OnChanged += Bind<&WindowTintSlidersController::OnSliderChanged>(this);
    }
    if (resetButton) resetButton->OnClick += Bind<&WindowTintSlidersController::ResetToSaved>(this);
}

void WindowTintSlidersController::OnEnableInit() {
    using Self = WindowTintSlidersController;
    ElementBase::OnEnableInit();
    // Coming back to the same car keeps an unsaved mixture. After a panel close applyManager is
    // empty, so a car with windows begins anew.
    if (film.applyManager != EditedCar::ManagerOf(CustomizationType::Window)) film.Begin(CustomizationType::Window, customItemId);
    // Hiding the page does not unsubscribe, so without this each showing would add a second set of
    // handlers.
    subscriptions.Clear();
    subscriptions.Add(UiHub::OnCustomizationApplied, Bind<&Self::OnApplied>(this));
    subscriptions.Add(UiHub::OnSetCustomizationItemToSavedItemFromPurchase, Bind<&Self::OnPurchased>(this));
    subscriptions.Add(UiHub::OnSetCustomizationItemToSavedItemByCustomizationType, Bind<&Self::OnRevertedToSaved>(this));
    subscriptions.Add(CarHub::OnCustomizationPanelClosed, Bind<&Self::OnPanelClosed>(this));
    SyncSliders();
}

void WindowTintSlidersController::SyncSliders() {
    if (!film) return;
    // The sliders are set one by one. A callback in between would write those not yet set back
    // into tmp.
    hueSlider->Set(film.tmp->mainColor.hue, false);
    saturationSlider->Set(film.tmp->mainColor.saturation, false);
    tintSlider->Set(film.tmp->mainColor.transparency, false);
    // No override shows as 0, the position that OnSliderChanged stores as -1.
    chromeSlider->Set(film.tmp->ChromeOverride().value_or(0), false);
    PaintSaturationTrack();
    RefreshResetButton();
}

void WindowTintSlidersController::PaintSaturationTrack() {
    if (saturationBackground) saturationBackground->SetColor(FromHsv(hueSlider->Value(), 1, 1));
}

void WindowTintSlidersController::RefreshResetButton() {
    if (resetButton) resetButton->object->SetActive(film && film.IsChanged());
}

void WindowTintSlidersController::OnSliderChanged(float) {
    PaintSaturationTrack();
    if (!film) return;
    film.tmp->mainColor = {hueSlider->Value(), saturationSlider->Value(), 1, tintSlider->Value()};
    film.tmp->chrome = chromeSlider->Value() > 0 ? chromeSlider->Value() : -1;
    film.Offer();
    RefreshResetButton();
}

void WindowTintSlidersController::ResetToSaved() {
    // Revert offers the saved item, not tmpItem, so OnApplied does not skip it if it is reported
    // there.
    if (film) film.Revert();
}

// The presets share its page: the sliders go to the one that is tried on.
void WindowTintSlidersController::OnApplied(Ref<CarDatabase_SO>, Ref<CustomizationItem> item, CustomizationType type) {
    // The mixture's own item came from these sliders, so there is nothing to read back.
    if (!film || type != CustomizationType::Window || item == film.tmpItem) return;
    film.FollowCar();
    SyncSliders();
}

void WindowTintSlidersController::OnPurchased(Ref<CustomizationItem> item) {
    if (!film) return;
    // A bought mixture is copied into the group. A bought preset is there already, so saved only
    // takes over tmp, and items of other groups change nothing.
    if (item == film.tmpItem) film.Keep();
    else if (film.applyManager->customizationGroup->itemList.Contains(item)) film.saved->CopyFrom(*film.tmp);
    RefreshResetButton();
}

void WindowTintSlidersController::OnRevertedToSaved(CustomizationType type) {
    if (type == CustomizationType::Window) ResetToSaved();
}

void WindowTintSlidersController::OnPanelClosed() {
    subscriptions.Clear();
    // End comes first: the film then counts as empty, and the refresh hides the reset button.
    film.End();
    RefreshResetButton();
}
