#pragma once

#include "ui/framework/core/element_base.h"

class CustomizationItem;
class CustomizationItemUIBase;
class PriceUI;
class Toggle;
class ToggleGroup;

// One option in a page's list: its picture, and its price until it is owned.
class CustomizationToggle : public ElementBase {
public:
    Ref<Toggle> toggle;
    Ref<SceneObject> lockImage;
    Ref<PriceUI> priceUI;
    Ref<CustomizationItemUIBase> customizationItemUIBase;
    Ref<SceneObject> defaultOverlay, defaultSelectedMark, selectedMark;  // may be empty

    void Init(const Ref<CustomizationItem>& item, const Ref<ToggleGroup>& group, Handler<Ref<CustomizationItem>> chosen,
              bool selected, bool isDefault);
    const Ref<CustomizationItem>& Item() const { return customizationItem; }
    bool isItemUnlocked() const;
    bool CanShow(const Ref<CustomizationItem>& item) const;

    void SetToggleSelectedStatus(bool on);
    void SetToggleSelectedStatusWithoutCallback(bool on);
    void SetCustomizationItemUI();
    void SetLockImage();
    void SetPriceText();
    void ShowOwnership();  // both

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnToggleClicked(bool on);
    void RefreshDefaultSelectedMark();

    Ref<CustomizationItem> customizationItem;
    Handler<Ref<CustomizationItem>> OnApplyCustomizationItem;
    bool isDefaultItem = false;
};
