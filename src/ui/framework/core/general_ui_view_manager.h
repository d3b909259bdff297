// Knows which screens of a scene are shown, and calls their managers. Each scene with screens has one.
#pragma once

#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/hooks.h"
#include "ui/framework/core/ui_events.h"

enum class ViewBehavior;

class GeneralUIViewManager : public Component {
public:
    [[clang::no_destroy]] static inline constinit Event<bool> OnSetViewCanveses;  // true: the screens make room for a pop-up
    static inline int HideViewRequestCount = 0;
    static void HideViewCanveses(bool hide);

    void OnEnable();
    void Update();
    void VeryLateUpdate();
    void OnDisable() { CustomOnDisable(); }

private:
    void OnViewMessage(View& view, ViewBehavior behavior);
    void OnUIViewShow(View& view);
    void OnUIViewHide(View& view);
    void SetViewCanveses(bool hide);
    void OnLanguageChanged() { StartRoutine(ShowAnew()); }
    void OnUnitChanged(bool) { StartRoutine(ShowAnew()); }
    Routine ShowAnew();
    const ActiveViewList* OnGetActiveViewList() { return &activeUIViewTupleList; }
    void CustomOnDisable();
    void SendOnDisableIfViewNotClosedWhenManagerDisabled();

    List<Ref<ViewManagerBase>> activatedUIViewManagerBases;  // all that were ever shown
    ActiveViewList activeUIViewTupleList;                    // those that are, in the order in which they came
    List<Ref<IUpdateInit>> updateInits;
    List<Ref<ILateUpdateInit>> lateUpdateInits;
    Subscriptions subscriptions{this};
};

// Calls the screens that want it after all updates of the frame.
class GeneralUIViewManagerLateTick : public Component {
public:
    Ref<GeneralUIViewManager> generalUIViewManager;

    void LateUpdate() { generalUIViewManager->VeryLateUpdate(); }
};
