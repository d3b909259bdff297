// The manager of one pop-up window. It stands beside the PopUp on the root of the window's template.
//
// Over one showing: OnEnableInit, OnEnableInitAfterShow, OnDisableInit when it begins to hide, OnDisableInitAfterHide, and
// OnDestroyInit unless it only made room for a more urgent one. One that is also an IUpdateInit is called in each frame.
#pragma once

#include "ui/framework/core/ui_manager_base.h"

class PopUp;
class PopUpReference;
class ViewManagerBase;

class PopUpBase : public UIManagerBase {
public:
    List<Ref<ElementBase>> uiElementsArray;
    List<Ref<ViewManagerBase>> uiViews;  // of the views within it; each names it as its parentPopUp
    bool sendAlsoAsViewAnalyticEvent = false;

    Ref<PopUpReference> popUpReference;  // the request that made it
    Ref<Object> data;                    // of whoever asked for it
    Ref<PopUp> uIPopup;

    void SetData(Ref<PopUpReference> reference, Ref<Object> next);
    template <class T>
    Ref<T> GetData() const {
        return data.As<T>();
    }
    void HideWithEvent();                                                 // closes it; buttons call it by name
    void EnableWithPopUp(const Ref<ViewManagerBase>& view, bool wanted);  // that came or went while it was disabled

    void FirstInit() override;
    void OnEnableInit() override;
    virtual void OnEnableInitAfterShow();
    void OnDisableInit() override;
    void OnDestroyInit() override;

private:
    void EnableComponents(bool afterShow);

    List<Ref<ViewManagerBase>> uiViewDisableCache;  // those that its next enable enables
    int cursorRequest = 0;
};

// One whose data is a T.
template <class T>
class PopUpOf : public PopUpBase {
public:
    Ref<T> Data() const { return data ? &dynamic_cast<T&>(*data) : nullptr; }  // throws for data of another class
};
