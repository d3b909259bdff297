/*
 * Keeps the stack of places left and the resolver for the scene being loaded, while controllers
 * come and go with their scenes. Each controller reports itself through OnSceneLoaded, and from
 * then on returns are carried out by calling its LoadSceneSate. Controllers reach this class only
 * through events and the static resolver.
 */
#include "ui/framework/navigation/scene_state_manager.h"

#include "engine/ui/views/flow_graph.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/framework/navigation/scene_state_controller.h"

using namespace Quenbrel;

DESCRIBE(SceneStateManager) {}

void SceneStateManager::OnEnable() {
    subscriptions.Add(SceneStateController::OnSceneLoaded, Bind<&SceneStateManager::OnSceneLoaded>(this));
    subscriptions.Add(SceneStateController::OnAddCurrentStateToStack, Bind<&SceneStateManager::OnAddCurrentStateToStack>(this));
    subscriptions.Add(SceneStateController::OnBack, Bind<&SceneStateManager::OnBack>(this));
    subscriptions.Add(SceneStateController::OnClearSceneStack, Bind<&SceneStateManager::ClearCache>(this));
    subscriptions.Add(SceneStateController::IsBackBlocked, Bind<&SceneStateManager::IsBackBlocked>(this));
    subscriptions.Add(Common::EventManager::OnIsSceneStackClear, Bind<&SceneStateManager::IsStackClear>(this));
    subscriptions.Add(Common::EventManager::OnReturnPreviousScene, Bind<&SceneStateManager::OnReturnPreviousScene>(this));
    subscriptions.Add(Common::EventManager::OnGotoStartNode, Bind<&SceneStateManager::OnGotoStartNode>(this));
}

void SceneStateManager::OnDisable() {
    subscriptions.Clear();
    // It is static and would otherwise outlive this component.
    nextSceneResolver = nullptr;
}

void SceneStateManager::OnSceneLoaded(SceneStateController& controller) {
    activeSceneStateController = &controller;
    currentOnBack = false;
    // Emptied as it is taken, so one resolver serves one scene. The state names the current scene,
    // which makes LoadSceneSate jump instead of loading, and the false flags keep the stack as it
    // is.
    if (const auto resolver = std::exchange(nextSceneResolver, nullptr))
        controller.LoadSceneSate({GlobalVariablesHolder_SO::Instance()->CurrentSceneName, resolver}, false, false, false, false);
    UpdatePreviousSceneName();
}

void SceneStateManager::OnAddCurrentStateToStack(const SceneState& state) {
    if (activeSceneStateController) activeSceneStateController->SetPreviousSceneNameToNode(state.SceneName);
    sceneStateStack.push_back(state);
}

void SceneStateManager::OnBack() {
    // An entry without returnOnBack does not answer to Back. It waits for OnReturnPreviousScene.
    if (!currentOnBack && !sceneStateStack.empty() && sceneStateStack.back().returnOnBack) ReturnToTop();
}

void SceneStateManager::OnReturnPreviousScene() {
    if (sceneStateStack.empty()) return;
    ReturnToTop();
    // Done after the entry is gone, so the controller gets the name of the next one down, or its
    // default if none is left.
    UpdatePreviousSceneName();
}

// The stack must not be empty, which both callers check.
void SceneStateManager::ReturnToTop() {
    if (!activeSceneStateController) return;
    // A copy, because pop_back destroys the entry that is still needed below.
    const SceneState top = sceneStateStack.back();
    sceneStateStack.pop_back();
    // Set only for another scene, whose OnSceneLoaded clears it again. A jump within this scene
    // brings no such event, so setting it there would keep Back blocked.
    currentOnBack = top.SceneName != GlobalVariablesHolder_SO::Instance()->CurrentSceneName;
    activeSceneStateController->LoadSceneSate(top, false, false, false, false);
}

void SceneStateManager::OnGotoStartNode() {
    const Ref<FlowGraph> graph = activeSceneStateController ? activeSceneStateController->activeGraph() : nullptr;
    if (graph) graph->Activate(graph->Find("Start"));
}

void SceneStateManager::UpdatePreviousSceneName() {
    if (!activeSceneStateController) return;
    if (sceneStateStack.empty()) activeSceneStateController->SetPreviousSceneNameAsDefaultFromNode();
    else activeSceneStateController->SetPreviousSceneNameToNode(sceneStateStack.back().SceneName);
}
