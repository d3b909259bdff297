/*
 * Turns requests to go elsewhere into a jump within this scene's flow or into the loading of
 * another scene. Requests come as events while the component is enabled. For another scene, the
 * node to open is left in SceneStateManager::nextSceneResolver, which the manager takes up when
 * the next controller reports OnSceneLoaded. The places left behind are handed over as events too,
 * and the manager calls LoadSceneSate to return to them.
 */
#include "ui/framework/navigation/scene_state_controller.h"

#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/flow_graph.h"
#include "engine/ui/views/game_event.h"
#include "engine/ui/views/view.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/loading/loading_pop_up.h"
#include "ui/framework/navigation/scene_state_manager.h"

using namespace Quenbrel;

DESCRIBE(SceneStateController) {
    FIELD(graphController).MayBeEmpty();
    FIELD(previousSceneName);
}

namespace {
const std::string& CurrentSceneName() { return GlobalVariablesHolder_SO::Instance()->CurrentSceneName; }

bool CanLoad(const std::string& sceneName) {
    if (Scenes::Exists(sceneName)) return true;
    LogError("There is no scene \"" + sceneName + "\": the player stays where he is");
    return false;
}
}  // namespace

Ref<FlowGraph> SceneStateController::activeGraph() const { return graphController ? graphController->graph : nullptr; }

void SceneStateController::OnEnable() {
    // The flag lives in a global holder and outlasts the scene whose controller set it, so the
    // next controller has to clear it.
    GlobalVariablesHolder_SO::Instance()->AnotherSceneWillBeLoaded = false;
    subscriptions.Add(GameEvents::OnSent, Bind<&SceneStateController::OnGameEvent>(this));
    subscriptions.Add(ButtonMessage::OnSent, Bind<&SceneStateController::OnUIButtonMessage>(this));
    subscriptions.Add(UI::EventManager::OnLoadScene, Bind<&SceneStateController::OnLoadScene>(this));
    subscriptions.Add(UI::EventManager::OnGoToSceneState, Bind<&SceneStateController::LoadSceneSate>(this));
    subscriptions.Add(Common::EventManager::OnLoadScene, Bind<&SceneStateController::ShowLoadingPopup>(this));
    subscriptions.Add(Common::EventManager::OnWillStartLoadingScene, Bind<&SceneStateController::OnWillStartLoadingScene>(this));
    subscriptions.Add(Common::EventManager::OnSceneReadyToPlay, Bind<&SceneStateController::OnSceneReadyToPlayEarly>(this),
                      kScreensWhenReady);
    subscriptions.Add(OnExecuteBackOnNode, Bind<&SceneStateController::ExecuteBackOnNode>(this));
    // A scene without a graph is fine here: Attach then only detaches.
    storeBackToPreviousNode->Attach(activeGraph());
}

void SceneStateController::OnDisable() {
    subscriptions.Clear();
    storeBackToPreviousNode->Detach();
}

// --- other scenes ---

void SceneStateController::OnWillStartLoadingScene(std::string) {
    // The global flag is for others, disableLoading for this controller: from here on it opens no
    // loading popup and goes to no other state. Nothing in this class sets it back.
    GlobalVariablesHolder_SO::Instance()->AnotherSceneWillBeLoaded = true;
    disableLoading = true;
}

void SceneStateController::ShowLoadingPopup(std::string sceneName) {
    if (disableLoading || !CanLoad(sceneName)) return;
    const bool isFirst = GlobalVariablesHolder_SO::Instance()->IsFirstScene();
    UI::EventManager::OpenPopUp(isFirst ? PopUpNameStrings::LoadingPopUpForFirstScene : PopUpNameStrings::LoadingPopUp,
                                New<LoadingPopupData>(std::move(sceneName)));
}

// Runs in three stages: checks that may still refuse, then the change of the stack, then the move.
// A state that names the current scene is only a jump, unless loadAgain is set, which loads the
// same scene anew.
void SceneStateController::LoadSceneSate(const SceneState& state, bool returnToScene, bool returnToNode, bool clearStack,
                                         bool loadAgain) {
    const bool staysHere = !loadAgain && state.SceneName == CurrentSceneName();
    if (disableLoading || (!staysHere && !CanLoad(state.SceneName))) return;  // before the way back is changed
    // The state is captured by value, since the caller's reference may be gone when a view calls
    // this later. The whole method runs again then, with all its checks, and only if the
    // controller still exists.
    const auto retry = [=, self = Ref<SceneStateController>(this)] {
        if (self) self->LoadSceneSate(state, returnToScene, returnToNode, clearStack, loadAgain);
    };
    // The first view that refuses ends the request while the stack is still untouched.
    for (const Ref<View>& view : View::Shown())
        if (!view->GetExitAllowed(retry)) return;

    // Clearing comes before adding: with both wanted, the place being left stays as the only
    // entry.
    if (clearStack) OnClearSceneStack();
    // The flag comes from the destination but is kept with the place being left, because the entry
    // on top of the stack is what the manager looks at when Back is pressed.
    AddCurrentStateToStack(returnToScene, returnToNode, state.returnOnBack);
    if (staysHere) return JumpTo(state.ActiveNodeResolver);
    // Set before the load is asked for, so that it is there when the new scene reports. An empty
    // resolver also replaces an older one, and the new scene then gets no jump.
    SceneStateManager::nextSceneResolver = state.ActiveNodeResolver;
    Common::EventManager::LoadScene(state.SceneName);
}

void SceneStateController::JumpTo(const Ref<FlowGraphNodeResolver>& resolver) {
    const Ref<FlowGraph> graph = activeGraph();
    const Ref<FlowNode> node = graph && resolver ? resolver->ResolveNode(*graph) : nullptr;
    // Without a graph, a resolver or a node, or when the node is already active, the flow keeps
    // its history too.
    if (!node || node == graph->Active()) return;
    graph->ForgetHistory();
    graph->Activate(node);
}

void SceneStateController::AddCurrentStateToStack(bool returnToScene, bool returnToNode, bool returnOnBack) {
    if (!returnToScene) return;
    const Ref<FlowGraph> graph = activeGraph();
    // The entry gets a resolver even if there is no node to return to. That resolver yields an
    // empty node, so JumpTo does nothing on the way back and only the scene is restored.
    const Ref<FlowNode> node = returnToNode && graph && graph->Active() ? graph->ReturnNode(graph->Active()) : nullptr;
    OnAddCurrentStateToStack({CurrentSceneName(), New<FlowResolveNodeByNode>(node), returnOnBack});
}

// --- the way back ---

void SceneStateController::OnUIButtonMessage(const ButtonMessage& message) {
    // Only the name is compared, so the category of the button does not matter.
    if (message.id.name == BackButton::kName) StartRoutine(TellBack());
}

// When the flow has dealt with the same press.
Routine SceneStateController::TellBack() {
    co_await EndOfFrame();
    OnBack();
}

void SceneStateController::ExecuteBackOnNode() {
    const Ref<FlowGraph> graph = activeGraph();
    // Held by a Ref of its own, because following an output may change which node is active while
    // the loop still reads this one.
    const Ref<FlowNode> node = graph ? graph->Active() : nullptr;
    if (!node) return;
    for (const FlowOutput& output : node->outputs)
        if (output.button.name == BackButton::kName) graph->Follow(output);
}

void SceneStateController::OnGameEvent(const std::string& name) {
    if (name != GameEventNameStrings::OnLoadPreviousScene || IsBackBlocked()) return;
    // Whether anyone listens is asked first: without a manager there is nobody to answer for the
    // stack. The stack wins over previousSceneName, which counts only if it is neither empty,
    // "None" nor the current scene. With an empty stack and "None", NoPreviousScene is sent.
    const bool hasStack = Common::EventManager::OnIsSceneStackClear.HasListeners() && !Common::EventManager::IsSceneStackClear();
    const bool hasPrevious = !previousSceneName.empty() && previousSceneName != "None" && previousSceneName != CurrentSceneName();
    if (hasStack) Common::EventManager::ReturnPreviousScene();
    else if (hasPrevious) ShowLoadingPopup(previousSceneName);
    else GameEvents::Send(GameEventNameStrings::NoPreviousScene);
}

void SceneStateController::SetPreviousSceneNameAsDefaultFromNode() {
    const Ref<FlowGraph> graph = activeGraph();
    // This node serves as a place to keep a scene name and is not activated here. Without it the
    // former name stays.
    if (const Ref<FlowNode> node = graph ? graph->Find("Default Previous Scene") : nullptr) previousSceneName = node->sceneName;
}
