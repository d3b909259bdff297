/*
 * Keeps the queue of pop-ups and carries each request from creation through show and hide to its
 * end. Requests arrive as hub events and become PopUpReference objects, whose show and hide events
 * lead back here. A queued request is current while it holds the single queue slot; opened ones
 * bypass that slot. Scene loading, tutorials and the active flow node decide when the queue may
 * move. Views inside pop-ups are tracked separately, because they can come and go while their
 * pop-up is disabled.
 */
#include "ui/framework/pop_ups/pop_up_manager.h"

#include "engine/core/log.h"
#include "engine/time/clock.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/flow_graph.h"
#include "engine/ui/views/game_event.h"
#include "engine/ui/views/pop_up.h"
#include "engine/ui/views/view.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_manager.h"
#include "ui/account/player_avatar_selection_popup.h"
#include "ui/framework/core/view_manager_base.h"
#include "ui/framework/navigation/scene_state_controller.h"
#include "ui/framework/pop_ups/pop_up_base.h"
#include "ui/framework/pop_ups/service_pop_ups.h"

using namespace Quenbrel;

DESCRIBE(PopUpManager) {}

namespace {

void LogOpening(const PopUpReference& request) {
    const auto analytics = AnalyticsManager::Instance();
    if (!analytics) return;
    analytics->LogPopup(request.PopUpName);
    if (request.popUpBase->sendAlsoAsViewAnalyticEvent) analytics->LogView(request.PopUpName);
}

// Called when a pop-up that counts as a view begins to hide, so that the analytics return to the
// screen below. Only the first view that permits logging is reported.
void LogScreenBeneath() {
    const ActiveViewList* shown = UI::EventManager::GetActiveViewList();
    if (!shown) return;
    for (const auto& [view, manager] : *shown)
        if (!manager->dontSendAnalyticEvent) return manager->LogView();
}

void HideForAnother(const PopUpReference& request) { request.UiPopup->Hide(false, true); }

}  // namespace

void PopUpManager::OnEnable() {
    isTutorialActive = false;
    subscriptions.Add(UI::EventManager::OnAddPopUpToQueueV2, Bind<&PopUpManager::OnAddPopUpToQueue>(this));
    subscriptions.Add(UI::EventManager::OnOpenPopUp, Bind<&PopUpManager::OnOpenPopUp>(this));
    subscriptions.Add(UI::EventManager::OnHideOrRemoveFromQueue, Bind<&PopUpManager::OnHideOrRemoveFromQueue>(this));
    subscriptions.Add(UI::EventManager::OnHideOrRemoveFromQueueByName, Bind<&PopUpManager::OnHideOrRemoveFromQueueByName>(this));
    subscriptions.Add(Common::EventManager::OnHasCurrentPopUp, Bind<&PopUpManager::OnHasCurrentPopUp>(this));
    subscriptions.Add(Common::EventManager::OnTutorialActiveStateChanged,
                      Bind<&PopUpManager::OnTutorialActiveStateChanged>(this));
    subscriptions.Add(Common::EventManager::OnSceneReadyToPlay, Bind<&PopUpManager::OnSceneReadyToPlayLate>(this),
                      kPopUpsWhenReady);
    subscriptions.Add(GameEvents::OnSent, Bind<&PopUpManager::OnGameEvent>(this));
    subscriptions.Add(SceneStateController::OnSceneLoaded, Bind<&PopUpManager::SceneStateControllerOnSceneLoaded>(this));
    subscriptions.Add(View::OnMessage, Bind<&PopUpManager::OnViewMessage>(this));
    ServicePopUps::Listen();
}

void PopUpManager::OnDisable() {
    // Comes before the teardown, so that hub requests made by closing pop-ups no longer arrive
    // here. The graph's handler is not in this list and has to be removed by itself.
    subscriptions.Clear();
    if (activeGraph) activeGraph->OnActiveNodeChanged -= Bind<&PopUpManager::OnActiveNodeChanged>(this);
    ServicePopUps::StopListening();
    DestroyAllPopUps();
}

void PopUpManager::Update() {
    // Works on a copy because an update may hide its pop-up and thereby change the list. A pop-up
    // removed during the loop can still get its call in this frame.
    for (const Ref<IUpdateInit>& popUp : List<Ref<IUpdateInit>>(updatedPopups))
        if (popUp) popUp->UpdateInit(Time::UnscaledDelta());
}

// --- requests ---

PopUpManager::Request PopUpManager::CreatePopupReference(std::string name, Template from, Ref<Object> data) {
    // The template is looked up here only to reject an unknown name early; the window is made from
    // it at the first show.
    if (!from || !from->GetObject()) return LogError("There is no pop-up \"" + name + "\""), nullptr;
    const Request request = New<PopUpReference>();
    request->PopUpName = std::move(name);
    request->popUpTemplateInstantiateReference = std::move(from);
    request->popUpData = std::move(data);
    request->OnShowFinished += Bind<&PopUpManager::OnShowFinished>(this);
    request->OnHideStart += Bind<&PopUpManager::OnHideStart>(this);
    request->OnHideFinished += Bind<&PopUpManager::OnHideFinished>(this);
    return request;
}

PopUpManager::Request PopUpManager::OnOpenPopUp(std::string name, Template from, Ref<Object> data) {
    const Request request = CreatePopupReference(std::move(name), std::move(from), std::move(data));
    if (!request) return {};
    request->conditions.priority = 0;
    Show(request);
    return request;
}

PopUpManager::Request PopUpManager::OnAddPopUpToQueue(std::string name, Template from, Ref<Object> data,
                                                      PopUpConditions conditions) {
    // A match returns the request already waiting and ignores the new data and conditions. Only
    // the front request of each priority is compared.
    if (conditions.onlyOnce)
        for (const auto& front : queue.GetTopValues())
            if (front.value->PopUpName == name) return front.value;
    const Request request = CreatePopupReference(std::move(name), std::move(from), std::move(data));
    if (!request) return {};
    // Must be set before the first show: TryInstantiate reads it to decide whether the window
    // outlives a hide.
    request->IsOnQueue = true;
    request->conditions = std::move(conditions);
    queue.Enqueue(request, request->conditions.priority);

    const Request before = currentQueuePopUp;
    ShowLastPopUpInQueue();
    // The old one hides only after the new one has become current, because OnHideStart ends a
    // request that is still current. If the new one withdraws while being enabled, the old one is
    // current again by now and stays.
    if (before && before != currentQueuePopUp) HideForAnother(*before);
    return request;
}

void PopUpManager::OnHideOrRemoveFromQueue(Request request) {
    if (!request || request->IsDestroyed) return;
    // Without a window there is nothing to hide, so leaving the queue is enough, and none of the
    // hide steps run.
    if (!request->IsInstantiated()) return void(queue.TryRemove(request));
    request->UiPopup->destroyAfterHide = true;
    if (request->UiPopup->IsShown()) return request->UiPopup->Hide();
    // A window that is made but not shown is either displaced or still inside its own
    // OnEnableInit. No hide will report back for it, so both steps are called by hand.
    if (request->popUpBase->Enabled) OnHideStart(request);
    queue.TryRemove(request);
    OnHideFinished(request);
}

void PopUpManager::OnHideOrRemoveFromQueueByName(std::string name) {
    // Reaches queued requests only, the current one included; those opened at once are not in this
    // list.
    for (const Request& request : queue.GetAllValues())
        if (request->PopUpName == name) OnHideOrRemoveFromQueue(request);
}

// --- the queue ---

bool PopUpManager::MayShow(const PopUpReference& request) const {
    const PopUpConditions& asks = request.conditions;
    if (isTutorialActive && asks.automatic) return false;
    if (!activeNodeIsRoot && asks.rootOnly) return false;
    if (!asks.scenes) return true;
    if (!asks.scenes->Contains(GlobalVariablesHolder_SO::Instance()->CurrentSceneBaseNameEnum)) return false;
    // Applies only to requests bound to scenes. After one pop-up has been shown, a new request of
    // priority 600 waits for the next visit while one of 500 may still show. A displaced request
    // already has its window and may return regardless of the count.
    return mainMenuShowCounter == 0 || request.IsInstantiated() || asks.priority <= MainMenuQueuePopupPriorityToShowAlways;
}

// Of each priority only the newest request is asked.
PopUpManager::Request PopUpManager::GetHighestPriorityPopUp() const {
    // If the front request may not show, the older ones behind it are passed over and the next
    // priority is tried.
    for (const auto& front : queue.GetTopValues())
        if (MayShow(*front.value)) return front.value;
    return {};
}

void PopUpManager::ShowLastPopUpInQueue() {
    const Request next = waitForSceneLoading ? nullptr : GetHighestPriorityPopUp();
    // With nothing to show, the current request stays as it is; callers that want it gone must
    // hide it themselves.
    if (!next || next == currentQueuePopUp) return;
    ++mainMenuShowCounter;
    // Set before Show, since enabling can make the request withdraw at once, and OnHideStart must
    // then recognize it as current to free the slot.
    currentQueuePopUp = next;
    Show(next);
}

void PopUpManager::ShowUnlessBusy() {
    if (!currentQueuePopUp) ShowLastPopUpInQueue();
}

// --- one pop-up ---

void PopUpManager::Show(const Request& request) {
    if (request->popUpBase && request->popUpBase->Enabled) return;  // the one that was to displace it has withdrawn
    request->OnEnableInit();
    if (request->IsDestroyed) return;  // it has found that it has nothing to show
    // A displaced request can be shown again before its hide has finished. It is then still
    // listed, and adding it twice would also update it twice in a frame.
    if (!uiAllActivePopups.Contains(request)) {
        uiAllActivePopups.push_back(request);
        UpdateBackButtonState();
        if (const auto updated = request->popUpBase.As<IUpdateInit>()) updatedPopups.push_back(updated);
    }
    LogOpening(*request);
    request->UiPopup->transform->SetAsLastSibling();
    request->UiPopup->Show();
}

void PopUpManager::OnHideStart(Request request) {
    if (request->IsDestroyed) return;
    if (request->popUpBase->sendAlsoAsViewAnalyticEvent) LogScreenBeneath();
    request->OnDisableInit();
    // An opened pop-up holds no place in the queue, and its window was marked for destruction when
    // it was made.
    if (!request->IsOnQueue) return;

    const bool isCurrent = request == currentQueuePopUp;
    // A displaced request keeps its place in the queue and its window, unless it was closed for
    // another reason.
    if (!isCurrent && request->UiPopup->IsHiddenByQueue()) return;  // it comes back
    request->UiPopup->destroyAfterHide = true;
    // Leaving the queue and freeing the slot both precede the search for a successor, which would
    // otherwise find this same request again.
    queue.TryRemove(request);
    if (!isCurrent) return;
    currentQueuePopUp = nullptr;
    if (request->UiPopup->IsObjectActive()) ShowLastPopUpInQueue();  // otherwise the program ends
}

void PopUpManager::OnHideFinished(Request request) {
    if (request->IsDestroyed) return;
    request->OnDisableInitAfterHide();
    uiAllActivePopups.Remove(request);
    updatedPopups.Remove(request->popUpBase.As<IUpdateInit>());
    UpdateBackButtonState();
    // A displaced window is kept with its state for the next showing.
    if (!request->UiPopup->destroyAfterHide) return;
    request->OnDestroyInit();
    Destroy(request->UiPopup->object);
}

void PopUpManager::UpdateBackButtonState() const {
    // Computed anew from the whole list rather than counted, so it must run after every change to
    // that list.
    BackButton::disabledByPopUpManager = std::any_of(uiAllActivePopups.begin(), uiAllActivePopups.end(), [](const Request& each) {
        return each->UiPopup && each->UiPopup->blockBackButton;
    });
}

void PopUpManager::DestroyAllPopUps() {
    // Emptied before the hooks run, so that whatever they ask sees no active pop-up. The windows
    // are destroyed only after the last hook.
    List<Request> all = std::exchange(uiAllActivePopups, {});
    for (const Request& request : all) {
        if (!request->popUpBase) continue;
        if (request->popUpBase->Enabled) request->OnDisableInit();
        request->OnDisableInitAfterHide();
        request->popUpBase->OnDestroyInit();
    }
    for (const Request& waiting : std::exchange(queue, {}).GetAllValues()) all.push_back(waiting);
    for (const Request& request : all) {
        // Later hide events and hide requests test this mark and return. Requests that were never
        // shown have no window and are only marked.
        request->IsDestroyed = true;
        if (request->UiPopup) Destroy(request->UiPopup->object);
    }
    currentQueuePopUp = nullptr;
    updatedPopups.clear();
    UpdateBackButtonState();
}

// --- what holds the queue back ---

void PopUpManager::OnGameEvent(const std::string& name) {
    // Holds back the queue alone; pop-ups that are opened directly still show during loading.
    if (name == GameEventNameStrings::StartLoadScene) waitForSceneLoading = true;
}

void PopUpManager::OnSceneReadyToPlayLate() {
    waitForSceneLoading = false;
    if (GlobalVariablesHolder_SO::Instance()->AnotherSceneWillBeLoaded) return;
    // Starts a new visit, so one less urgent pop-up may show again. A scene that is only passed
    // through returns above and does not count.
    mainMenuShowCounter = 0;
    PlayerAvatarSelectionPopup::TryEnqueue();
    // Read after TryEnqueue, which may itself have changed the current request.
    const Request before = currentQueuePopUp;
    if (before && before == GetHighestPriorityPopUp()) return;
    ShowLastPopUpInQueue();
    // If another request took over, this one waits in the queue. If none may show here, it is
    // still current, and hiding it removes it for good.
    if (before) HideForAnother(*before);
}

void PopUpManager::SceneStateControllerOnSceneLoaded(SceneStateController& controller) {
    if (activeGraph) activeGraph->OnActiveNodeChanged -= Bind<&PopUpManager::OnActiveNodeChanged>(this);
    activeGraph = controller.activeGraph();
    if (!activeGraph) return;
    // The graph may already have an active node, for which no change will be reported, so its
    // state is taken over by hand.
    OnActiveNodeChanged(activeGraph->Active());
    activeGraph->OnActiveNodeChanged += Bind<&PopUpManager::OnActiveNodeChanged>(this);
}

void PopUpManager::OnActiveNodeChanged(const Ref<FlowNode>& node) {
    activeNodeIsRoot = activeGraph->IsRoot(node);
    // Fills an empty slot only: a pop-up already showing is not displaced when the node changes.
    ShowUnlessBusy();
}

void PopUpManager::OnTutorialActiveStateChanged(bool active) {
    isTutorialActive = active;
    // The start of a tutorial hides nothing; it only keeps automatic requests from being chosen
    // until it ends.
    if (!active) ShowUnlessBusy();
}

// --- views within pop-ups ---

void PopUpManager::OnViewMessage(View& view, ViewBehavior behavior) {
    if (behavior == ViewBehavior::Show) OnUIViewShow(view);
    else if (behavior == ViewBehavior::Hide) OnUIViewHide(view);
}

void PopUpManager::OnUIViewShow(View& view) {
    // A repeated show message for a listed view is ignored, or its manager would be enabled and
    // updated twice.
    if (FindView(activeUIViewTupleList, view) != activeUIViewTupleList.end()) return;
    const Ref<ViewManagerBase> manager = view.Get<ViewManagerBase>();
    if (!manager) return LogWarning(view.object->name + " has no view manager");
    if (!manager->IsPartOfPopUp()) return;

    if (const auto updated = manager.As<IUpdateInit>()) updatedPopups.push_back(updated);
    activeUIViewTupleList.emplace_back(&view, manager);
    std::erase(activatedUIViewManagerBases, nullptr);
    // Managers stay in this list after their view hides, so a view shown again does not get a
    // second hide handler, and DestroyAllViews can still end them.
    if (!activatedUIViewManagerBases.Contains(manager)) {
        activatedUIViewManagerBases.push_back(manager);
        view.OnHideFinished += Bind<&ViewManagerBase::OnDisableInitAfterHide>(manager);
    }
    // A view that appears while its pop-up is disabled is only noted; the next OnEnableInit of the
    // pop-up enables it.
    if (manager->parentPopUp->Enabled) manager->OnEnableInit();
    else manager->parentPopUp->EnableWithPopUp(manager, true);
    manager->LogView();
}

void PopUpManager::OnUIViewHide(View& view) {
    const auto listed = FindView(activeUIViewTupleList, view);
    if (listed == activeUIViewTupleList.end()) return;
    // Copied before the erase, which invalidates the iterator.
    const Ref<ViewManagerBase> manager = listed->second;
    activeUIViewTupleList.erase(listed);
    if (!manager || !manager->parentPopUp) return;
    updatedPopups.Remove(manager.As<IUpdateInit>());
    // With the pop-up disabled, the view's manager was disabled along with it. It only has to
    // leave the cache, so that it does not come back.
    if (manager->parentPopUp->Enabled) manager->OnDisableInit();
    else manager->parentPopUp->EnableWithPopUp(manager, false);
}

void PopUpManager::DestroyAllViews() {
    // A copy, because hiding a view leads to OnUIViewHide, which erases from the original list.
    const ActiveViewList shown = activeUIViewTupleList;
    for (const auto& [view, manager] : shown)
        if (view) view->Hide(true);  // its messages disable the manager, and tell it when the view is gone
    activeUIViewTupleList.clear();
    for (const auto& manager : std::exchange(activatedUIViewManagerBases, {}))
        if (manager) manager->OnDestroyInit();
}
