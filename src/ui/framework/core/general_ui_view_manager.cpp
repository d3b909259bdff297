#include "ui/framework/core/general_ui_view_manager.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/objects/life.h"
#include "engine/time/clock.h"
#include "engine/ui/views/view.h"
#include "foundation/events/common.h"
#include "ui/framework/core/view_manager_base.h"

DESCRIBE(GeneralUIViewManager) {}
DESCRIBE(GeneralUIViewManagerLateTick) { FIELD(generalUIViewManager); }

void GeneralUIViewManager::OnEnable() {
    using namespace Quenbrel;
    SetViewCanveses(HideViewRequestCount > 0);
    subscriptions.Add(View::OnMessage, Bind<&GeneralUIViewManager::OnViewMessage>(this));
    subscriptions.Add(OnSetViewCanveses, Bind<&GeneralUIViewManager::SetViewCanveses>(this));
    subscriptions.Add(Common::EventManager::OnLanguageChanged, Bind<&GeneralUIViewManager::OnLanguageChanged>(this));
    subscriptions.Add(Common::EventManager::OnKMHChanged, Bind<&GeneralUIViewManager::OnUnitChanged>(this));
    subscriptions.Add(UI::EventManager::OnGetActiveViewList, Bind<&GeneralUIViewManager::OnGetActiveViewList>(this));
    subscriptions.Add(Loop::OnQuit, Bind<&GeneralUIViewManager::CustomOnDisable>(this));
    Common::EventManager::RegisterOrvanEventFunction(OrvanEventFunction::Disable, this,
                                                     Bind<&GeneralUIViewManager::CustomOnDisable>(this));
}

void GeneralUIViewManager::CustomOnDisable() {
    using namespace Quenbrel;
    subscriptions.Clear();
    SendOnDisableIfViewNotClosedWhenManagerDisabled();
}

void GeneralUIViewManager::SendOnDisableIfViewNotClosedWhenManagerDisabled() {
    const ActiveViewList shown = activeUIViewTupleList;
    for (const auto& [view, manager] : shown) {
        if (!view) continue;
        view->Hide(true);
        OnUIViewHide(*view);
    }
    for (const auto& [view, manager] : shown)
        if (manager) manager->OnDisableInitAfterHide();
    for (const auto& manager : std::exchange(activatedUIViewManagerBases, {}))
        if (manager) manager->OnDestroyInit();
    activeUIViewTupleList.clear();
}

// --- screens come and go ---

void GeneralUIViewManager::OnViewMessage(View& view, ViewBehavior behavior) {
    if (behavior == ViewBehavior::Show) OnUIViewShow(view);
    else if (behavior == ViewBehavior::Hide) OnUIViewHide(view);
}

void GeneralUIViewManager::OnUIViewShow(View& view) {
    if (FindView(activeUIViewTupleList, view) != activeUIViewTupleList.end()) return;
    const Ref<ViewManagerBase> manager = view.Get<ViewManagerBase>();
    if (!manager) return LogWarning(view.object->name + " objesinde view manager yok");
    if (manager->IsPartOfPopUp()) return;

    if (!manager->dontEffectByPopups && HideViewRequestCount > 0) view.PlayHideAnimation();
    if (const auto updated = manager.As<IUpdateInit>()) updateInits.push_back(updated);
    if (const auto late = manager.As<ILateUpdateInit>()) lateUpdateInits.push_back(late);
    activeUIViewTupleList.emplace_back(&view, manager);
    if (!activatedUIViewManagerBases.Contains(manager)) activatedUIViewManagerBases.push_back(manager);
    Guarded(*manager, [&] { manager->OnEnableInit(); });
    manager->LogView();
}

void GeneralUIViewManager::OnUIViewHide(View& view) {
    const auto listed = FindView(activeUIViewTupleList, view);
    if (listed == activeUIViewTupleList.end()) return;
    const Ref<ViewManagerBase> manager = listed->second;
    if (!manager) return LogError(view.object->name + " objesinde view manager yok");

    updateInits.Remove(manager.As<IUpdateInit>());
    lateUpdateInits.Remove(manager.As<ILateUpdateInit>());
    Guarded(*manager, [&] { manager->OnDisableInit(); });
    activeUIViewTupleList.Remove(std::pair(Ref<View>(&view), manager));
}

// By index: a screen may lead on to another one while it is called.
void GeneralUIViewManager::Update() {
    for (size_t i = 0; i < updateInits.size(); ++i) updateInits[i]->UpdateInit(Time::Delta());
}

void GeneralUIViewManager::VeryLateUpdate() {
    for (size_t i = 0; i < lateUpdateInits.size(); ++i) lateUpdateInits[i]->LateUpdateInit(Time::Delta());
}

// --- beneath pop-ups ---

void GeneralUIViewManager::HideViewCanveses(bool hide) {
    HideViewRequestCount += hide ? 1 : -1;
    if (HideViewRequestCount == (hide ? 1 : 0)) OnSetViewCanveses(hide);
}

void GeneralUIViewManager::SetViewCanveses(bool hide) {
    for (const auto& [view, manager] : ActiveViewList(activeUIViewTupleList)) {
        if (manager->dontEffectByPopups) continue;
        if (hide) view->PlayHideAnimation();
        else view->PlayShowAnimation();
    }
}

Routine GeneralUIViewManager::ShowAnew() {
    co_await NextFrame();
    for (const auto& [view, manager] : ActiveViewList(activeUIViewTupleList)) Guarded(*manager, [&] { manager->ShowAnew(); });
}
