// Takes the player from this scene to others, and to any node of its flow. Each scene with a flow has one.
#pragma once

#include "engine/events/event.h"
#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/navigation/scene_state.h"
#include "ui/framework/navigation/store_back_to_previous_node.h"

class FlowController;
struct ButtonMessage;

class SceneStateController : public Component {
public:
    [[clang::no_destroy]] static inline constinit Query<bool> IsBackBlocked;
    [[clang::no_destroy]] static inline constinit Event<> OnBack;               // was pressed in this frame
    [[clang::no_destroy]] static inline constinit Event<> OnExecuteBackOnNode;  // has the flow follow its output for Back
    [[clang::no_destroy]] static inline constinit Event<SceneStateController&> OnSceneLoaded;
    [[clang::no_destroy]] static inline constinit Event<const SceneState&> OnAddCurrentStateToStack;
    [[clang::no_destroy]] static inline constinit Event<> OnClearSceneStack;

    Ref<FlowController> graphController;
    std::string previousSceneName;  // where "OnLoadPreviousScene" leads while the stack is empty

    Ref<FlowGraph> activeGraph() const;
    void LoadSceneSate(const SceneState& state, bool returnToScene, bool returnToNode, bool clearStack, bool loadAgain);
    void SetPreviousSceneNameAsDefaultFromNode();
    void SetPreviousSceneNameToNode(std::string sceneName) { previousSceneName = std::move(sceneName); }

    void OnEnable();
    void OnDisable();

private:
    void OnWillStartLoadingScene(std::string sceneName);
    void OnSceneReadyToPlayEarly() { OnSceneLoaded(*this); }
    void OnUIButtonMessage(const ButtonMessage& message);
    Routine TellBack();
    void OnGameEvent(const std::string& name);
    void OnLoadScene(std::string sceneName, bool, bool) { ShowLoadingPopup(std::move(sceneName)); }
    void ShowLoadingPopup(std::string sceneName);
    void ExecuteBackOnNode();
    void AddCurrentStateToStack(bool returnToScene, bool returnToNode, bool returnOnBack);
    void JumpTo(const Ref<FlowGraphNodeResolver>& resolver);

    bool disableLoading = false;  // another scene is on its way
    Ref<StoreBackToPreviousNode> storeBackToPreviousNode = New<StoreBackToPreviousNode>();

    Subscriptions subscriptions{this};
};
