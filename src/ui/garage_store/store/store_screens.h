// The pages of the store. All but one have nothing to do beyond their listers.
#pragma once

#include "economy/store/store_category.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/core/view_manager_base.h"

class Button;
class Label;
class RectTransform;
class ScrollView;
class StoreItemLister;

// The tabs. One whose page would be empty is left out.
class StoreViewManager : public ViewManagerBase {
public:
    struct Tab {
        Ref<SceneObject> button;
        Ref<StoreItemLister> lister;
    };

    List<Tab> optionalTabs;

    void OnEnableInit() override;
};

class StoreOffersViewManager : public ViewManagerIuPdate {};
class StoreCosmeticsViewManager : public ViewManagerBase {};
class StoreMiscViewManager : public ViewManagerIuPdate {};

// Cash and gold side by side in one strip. A tab glides to its section, and scrolling past the middle changes the tab.
class CashAndGoldStoreViewManager : public ViewManagerIuPdate {
public:
    Ref<ScrollView> scrollRect;
    Ref<RectTransform> cashContainer, goldContainer;
    Ref<Button> cashButton, goldButton;
    Ref<Label> cashText, goldText;                                // may be empty
    Ref<SceneObject> cashUnselectedStroke, goldUnselectedStroke;  // may be empty
    Color selectedTextColor{0.118f, 0.118f, 0.118f, 1}, unselectedTextColor;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    float GetScrollTargetX(const RectTransform& section) const;  // of the content, so that the section begins at the left
    void ScrollToTargetX(float x);
    void OnScrollChanged(Vector2);
    void SetActiveButton();
    void SetTabVisual(const Ref<Label>& label, const Ref<SceneObject>& unselectedMark, bool selected) const;

    float zoneThresholdX = 0;
    bool isInGoldZone = false;
    bool _inertiaBackup = true;
    Subscriptions subscriptions{this};
};
