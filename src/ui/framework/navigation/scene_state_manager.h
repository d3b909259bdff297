// The way back across scenes. There is one for the whole run.
#pragma once

#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/navigation/scene_state.h"

class SceneStateController;

class SceneStateManager : public Component {
public:
    using SceneState = ::SceneState;
    [[clang::no_destroy]] static inline Ref<FlowGraphNodeResolver> nextSceneResolver;  // for the scene that is on its way

    void ClearCache() { sceneStateStack.clear(); }

    void OnEnable();
    void OnDisable();

private:
    void OnSceneLoaded(SceneStateController& controller);
    void OnAddCurrentStateToStack(const SceneState& state);
    void OnBack();
    void OnReturnPreviousScene();
    void OnGotoStartNode();
    bool IsBackBlocked() { return currentOnBack; }
    bool IsStackClear() { return sceneStateStack.empty(); }
    void ReturnToTop();
    void UpdatePreviousSceneName();

    List<SceneState> sceneStateStack;  // the newest is the last
    Ref<SceneStateController> activeSceneStateController;
    bool currentOnBack = false;  // the scene to which Back leads is being loaded
    Subscriptions subscriptions{this};
};
