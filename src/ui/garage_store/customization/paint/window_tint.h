#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"
#include "ui/garage_store/customization/paint/mixture.h"

class Button;
class CarDatabase_SO;
class Graphic;
class Slider;

// Mixes a film for the windows. It hears the cart until the customization screen closes, also while its page is hidden.
class WindowTintSlidersController : public ElementBase {
public:
    std::string customItemId = "CUSTOM";
    Ref<Slider> hueSlider, saturationSlider, tintSlider, chromeSlider;
    Ref<Graphic> saturationBackground;  // these two may be empty
    Ref<Button> resetButton;

    void ResetToSaved();

    void FirstInit() override;
    void OnEnableInit() override;

private:
    void SyncSliders();
    void PaintSaturationTrack();
    void RefreshResetButton();
    void OnSliderChanged(float);
    void OnApplied(Ref<CarDatabase_SO>, Ref<CustomizationItem> item, CustomizationType type);
    void OnPurchased(Ref<CustomizationItem> item);
    void OnRevertedToSaved(CustomizationType type);
    void OnPanelClosed();

    Mixture film;
    Subscriptions subscriptions{this};
};
