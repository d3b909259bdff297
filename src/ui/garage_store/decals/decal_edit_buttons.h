#pragma once

#include "cars/paint/hsv_color.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class DecalData;
class DecalListManager;
class Graphic;
class HSVColorEditController;
class ManageDecalSubViewManager;
class Toggle;

// What can be done to the selected decal with one click. Its colour sliders take the place of the list of layers.
class DecalEditButtonsController : public ElementBase {
public:
    Ref<DecalListManager> decalListManager;
    Ref<HSVColorEditController> decalColorEditController;
    Ref<ManageDecalSubViewManager> manageDecalSubViewManager;
    Ref<Toggle> colorToggle;
    Ref<Toggle> xSyncToggle;  // the decal is painted on both sides of the car
    Ref<Graphic> xSyncBox;    // may be empty
    Color xSyncOnColor{0.698f, 0.996f, 0, 1}, xSyncOffColor{0.118f, 0.118f, 0.118f, 1};

    static Ref<DecalData> Mirrored(const DecalData& decal);  // a copy for the other side

    void OnFlipButtonClick();
    void OnReplaceButtonClick();
    void OnDuplicateButtonClick();
    void OnMirrorButtonClick();

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void XSyncButtonClick(bool on);
    void OnColorButtonClick(bool on);
    void OnHSVColorDataChanged(HSVColorData color);
    void UpdateXSyncToggleState(Ref<DecalData> decal);
    void RefreshXSyncBox();
    void HideColorPanel();
    void AddCopy(bool mirrored);

    Subscriptions subscriptions{this};
};
