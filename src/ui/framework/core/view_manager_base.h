// The manager of one screen. It stands beside the screen's View, and is enabled while that is shown:
//
//     "components": [{ "kind": "View", "view": "Main Menu/Home" }, { "kind": "ViewManagerBase", "uiElements": ["#cash", "#fuel"] }]
#pragma once

#include "ui/framework/core/ui_manager_base.h"

class PopUpBase;
class Raycaster;
class View;

class ViewManagerBase : public UIManagerBase {
public:
    Ref<PopUpBase> parentPopUp;  // of which it is a part; none for a plain screen
    bool dontSendAnalyticEvent = false;
    bool dontEffectByPopups = false;  // it stays when a pop-up hides the screens beneath
    List<Ref<ElementBase>> uiElements;
    List<Ref<Raycaster>> subRaycasters;  // of canvases within it: off while it is disabled

    bool IsPartOfPopUp() const { return static_cast<bool>(parentPopUp); }
    Ref<View> UIView() const;
    void LogView() const;  // to the analytics, unless it opts out

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;

    // The language or a unit has changed. Only the elements are enabled anew: what the player is making here belongs to the
    // screen itself, and stays. A screen that writes words of its own writes them again.
    virtual void ShowAnew();

private:
    void EnableElements();
    void DisableElements();

    List<bool> subRaycastersCache;
};

// One with elements that are called in each frame.
class ViewManagerIuPdate : public ViewManagerBase, public IUpdateInit {
public:
    List<Ref<ElementBase>> uiUpdateElements;  // only uiElements are enabled: most stand in both

    void FirstInit() override;
    void UpdateInit(float deltaTime) override;

private:
    List<Ref<IUpdateInit>> uiUpdateElements_internal;
};

class TopRightNavigationViewManager : public ViewManagerIuPdate {};

// Adds an element to the nearest manager above it, if there is one.
class UIViewManagerRegisterHelper {
public:
    static void Register(const Ref<ElementBase>& element);
    static void RegisterWithUpdate(const Ref<ElementBase>& element);
};
