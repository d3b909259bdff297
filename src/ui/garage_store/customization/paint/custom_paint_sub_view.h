#pragma once

#include "cars/paint/hsv_color.h"
#include "ui/garage_store/customization/paint/mixture.h"
#include "ui/garage_store/customization/paint/paint_widgets.h"
#include "ui/garage_store/customization/sub_view.h"

class Button;
class CanvasGroup;
class HSVColorEditController;
class Slider;
class TabButtonColorExtention;

// The page on which the player mixes paint for body and wheels: a finish, up to three colours, gloss and flakes.
class CustomBodyColorCustomizationSubViewManager : public CustomizationSubViewManager {
public:
    struct PaintTarget {
        CustomizationType type = CustomizationType::BodyColor;
        std::string customItemId = "CUSTOM";
        CustomizationCamState camState = CustomizationCamState::BodyColor;
        Ref<Button> tabButton;
        Ref<TabButtonColorExtention> tabColor;  // may be empty
        Mixture mixture;
    };

    List<PaintTarget> paintTargets;  // one is the body
    Ref<HSVColorEditController> hsvColorEditController;
    List<CustomColorSlot> colorSlots;
    List<Ref<CustomizationItemCustomColorMaterialTypeUI>> materialTypeToggles;
    List<Ref<BodyColorPreviewControllerUI>> previewControllers;
    Ref<Toggle> dualColorIsOnToggle, flakeColorIsOnToggle;
    Color checkBoxOnColor, checkBoxOffColor{0.118f, 0.118f, 0.118f, 1};
    float disabledChipAlpha = 0.4f;  // of a switch that the finish decides on

    // These may be empty.
    Ref<Graphic> dualCheckBox, flakeCheckBox;
    Ref<CanvasGroup> dualChipGroup, flakeChipGroup;
    Ref<Button> swapColorsButton, lockedButton, resetButton;
    Ref<Slider> glossSlider, flakeAmountSlider;
    Ref<RectTransform> cartButton, cartButtonSlot;  // it makes room for this page

    void SelectTarget(PaintTarget& target);
    void ChangeBodyMaterialType(BodyColorMaterialType finish);
    void SwapColors();
    void ResetColorToSaved();

    void OnCustomizationPanelClosed() override;
    void SetCustomizationItemToSavedItemByCustomizationType(CustomizationType type) override;
    void SetCustomizationItemToSavedItemFromPurchase(Ref<CustomizationItem> item) override;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    struct Placement {
        Vector2 anchorMin, anchorMax, pivot, position;
    };

    void OnActiveCarChanged() override;
    PaintTarget* TargetOf(CustomizationType type);  // none for a part that the car lacks
    Mixture::Paint& Paint() const { return *current->mixture.tmp; }

    void OnHSVColorDataChanged(HSVColorData color);
    void OnDualColorIsOnValueChanged(bool on);
    void OnFlakeIsOnValueChanged(bool on);
    void OnGlossSliderChanged(float value);
    void OnFlakeAmountSliderChanged(float value);
    void SetFeatures();  // as the finish demands, or else as the player last chose
    void OnTmpChanged();

    void Select(ColorChannel next);
    bool IsSlotOn(ColorChannel of) const;
    void Refresh();
    void RefreshFinishUI();
    void RefreshChip(Toggle& toggle, bool on, bool isForced, const Ref<Graphic>& box, const Ref<CanvasGroup>& chip) const;
    void RefreshColorUIs();
    void UpdateDoneButtonVisibilities();
    void MoveCartButton(bool toSlot);

    PaintTarget* current = nullptr;
    ColorChannel channel = ColorChannel::Main;  // that the sliders edit
    bool playerDualChoice = false, playerFlakeChoice = false;
    std::optional<Placement> cartHome;  // while it is away
};
