/*
 * Passes the stages of a pop-up's life on to its elements, components and inner views, and holds a
 * cursor request while it is enabled. Views that are on when the pop-up is disabled go into a
 * cache, from which the next enable brings them back.
 */
#include "ui/framework/pop_ups/pop_up_base.h"

#include "app/boot/reference_manager_global.h"
#include "app/managers/cursor_manager.h"
#include "engine/ui/views/pop_up.h"
#include "ui/framework/core/view_manager_base.h"
#include "ui/framework/pop_ups/pop_up_reference.h"

DESCRIBE(PopUpBase) {
    FIELD(uiElementsArray);
    FIELD(uiViews);
    FIELD(sendAlsoAsViewAnalyticEvent);
    Operation("HideWithEvent", &Self::HideWithEvent);
}

namespace {
Ref<CursorManager> Cursor() {
    const auto managers = ReferenceManager_Global::Instance();
    return managers ? managers->cursorManager : nullptr;
}
}  // namespace

void PopUpBase::SetData(Ref<PopUpReference> reference, Ref<Object> next) {
    popUpReference = std::move(reference);
    data = std::move(next);
}

void PopUpBase::HideWithEvent() { Quenbrel::UI::EventManager::HideOrRemoveFromQueue(popUpReference); }

void PopUpBase::EnableWithPopUp(const Ref<ViewManagerBase>& view, bool wanted) {
    // Removing first keeps a view in the cache at most once, however often it comes and goes.
    uiViewDisableCache.Remove(view);
    if (wanted) uiViewDisableCache.push_back(view);
}

void PopUpBase::FirstInit() {
    UIManagerBase::FirstInit();
    uIPopup = Get<PopUp>();
}

void PopUpBase::OnEnableInit() {
    UIManagerBase::OnEnableInit();
    CallEach(uiElementsArray, &ElementBase::OnEnableInit);
    EnableComponents(false);
    // Remove tells whether the view was cached and takes it out, so views that were off stay off.
    for (const auto& view : uiViews)
        if (uiViewDisableCache.Remove(view)) view->OnEnableInit();
    if (const auto cursor = Cursor()) cursorRequest = cursor->Request(true);
}

void PopUpBase::OnEnableInitAfterShow() { EnableComponents(true); }

void PopUpBase::EnableComponents(bool afterShow) {
    for (const auto& component : viewComponentDatas)
        if (component->InitAfterShow() == afterShow && !component->Disabled) component->OnEnableInit();
}

void PopUpBase::OnDisableInit() {
    UIManagerBase::OnDisableInit();
    CallEach(uiElementsArray, &ElementBase::OnDisableInit);
    DisableComponents();
    for (const auto& view : uiViews) {
        if (!view->Enabled) continue;
        // Must come before the view is disabled, or the next showing would not know that it had
        // been on.
        EnableWithPopUp(view, true);
        view->OnDisableInit();
    }
    if (const auto cursor = Cursor()) cursor->Release(cursorRequest);
}

void PopUpBase::OnDestroyInit() {
    UIManagerBase::OnDestroyInit();
    CallEach(uiElementsArray, &ElementBase::OnDestroyInit);
    for (const auto& view : uiViews) {
        // A view still enabled is disabled before it is destroyed; one that was never initialized
        // gets neither call.
        if (view->Enabled) view->OnDisableInit();
        if (view->isInited) view->OnDestroyInit();
    }
}
