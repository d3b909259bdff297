// Decides which pop-up the player sees. Of those in the queue one is shown at a time; those that are opened show at once.
// There is one for the whole run, and everybody reaches it through the hub (core/ui_events.h).
#pragma once

#include "engine/objects/component.h"
#include "foundation/events/priority_event.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/hooks.h"
#include "ui/framework/pop_ups/pop_up_reference.h"

class FlowGraph;
class FlowNode;
class SceneStateController;
enum class ViewBehavior;

class PopUpQueue : public PriorityQueue<Ref<PopUpReference>> {};

class PopUpManager : public Component {
public:
    // Less urgent ones that belong to certain scenes show only as the first pop-up of a visit there.
    static constexpr int MainMenuQueuePopupPriorityToShowAlways = 500;

    void OnEnable();
    void Update();
    void OnDisable();
    void DestroyAllViews();  // ends the managers of all views within pop-ups

private:
    using Request = Ref<PopUpReference>;
    using Template = Ref<IPopupSceneObjectInstantiateReference>;

    // Requests
    Request OnAddPopUpToQueue(std::string name, Template from, Ref<Object> data, PopUpConditions conditions);
    Request OnOpenPopUp(std::string name, Template from, Ref<Object> data);
    Request CreatePopupReference(std::string name, Template from, Ref<Object> data);
    void OnHideOrRemoveFromQueue(Request request);
    void OnHideOrRemoveFromQueueByName(std::string name);
    bool OnHasCurrentPopUp() { return !uiAllActivePopups.empty(); }

    // The queue
    Request GetHighestPriorityPopUp() const;
    bool MayShow(const PopUpReference& request) const;
    void ShowLastPopUpInQueue();
    void ShowUnlessBusy();

    // One pop-up
    void Show(const Request& request);
    void OnShowFinished(Request request) { request->OnEnableInitAfterShow(); }
    void OnHideStart(Request request);
    void OnHideFinished(Request request);
    void UpdateBackButtonState() const;
    void DestroyAllPopUps();

    // What holds the queue back
    void OnGameEvent(const std::string& name);
    void OnSceneReadyToPlayLate();
    void SceneStateControllerOnSceneLoaded(SceneStateController& controller);
    void OnActiveNodeChanged(const Ref<FlowNode>& node);
    void OnTutorialActiveStateChanged(bool active);

    // Views within pop-ups
    void OnViewMessage(View& view, ViewBehavior behavior);
    void OnUIViewShow(View& view);
    void OnUIViewHide(View& view);

    PopUpQueue queue;  // the current one is still in it
    Request currentQueuePopUp;
    List<Request> uiAllActivePopups;  // from their enable to the end of their hide
    List<Ref<IUpdateInit>> updatedPopups;
    bool isTutorialActive = false;
    bool waitForSceneLoading = false;
    bool activeNodeIsRoot = false;
    int mainMenuShowCounter = 0;  // shown from the queue since the scene was ready
    Ref<FlowGraph> activeGraph;
    List<Ref<ViewManagerBase>> activatedUIViewManagerBases;
    ActiveViewList activeUIViewTupleList;
    Subscriptions subscriptions{this};
};
