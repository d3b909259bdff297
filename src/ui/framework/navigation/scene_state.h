// A place in the game: a scene, and a node of its flow. The scene need not be there yet.
//
//     const SceneState store{"MainMenu", New<FlowResolveNodeByName>("Pack Store"), true};
//     UI::EventManager::GoToSceneState(store, false, true, false, false);
#pragma once

#include "engine/core/object.h"
#include "engine/ui/ui_name.h"
#include "foundation/types/app.h"

class FlowGraph;
class FlowNode;

class FlowGraphNodeResolver : public Object {
public:
    virtual Ref<FlowNode> ResolveNode(const FlowGraph& graph) const = 0;  // empty: the flow stays where it is
};

class FlowResolveNodeByNode : public FlowGraphNodeResolver {
public:
    explicit FlowResolveNodeByNode(Ref<FlowNode> node) : node(std::move(node)) {}
    Ref<FlowNode> ResolveNode(const FlowGraph&) const override { return node; }

    Ref<FlowNode> node;
};

class FlowResolveNodeByName : public FlowGraphNodeResolver {
public:
    explicit FlowResolveNodeByName(std::string nodeName) : nodeName(std::move(nodeName)) {}
    Ref<FlowNode> ResolveNode(const FlowGraph& graph) const override;

    std::string nodeName;
};

// The node to which a button leads.
class FlowResolveNodeByInputButton : public FlowGraphNodeResolver {
public:
    FlowResolveNodeByInputButton(std::string category, std::string name) : button{std::move(category), std::move(name)} {}
    Ref<FlowNode> ResolveNode(const FlowGraph& graph) const override;

    UiName button;
};

struct SceneState {
    std::string SceneName;
    Ref<FlowGraphNodeResolver> ActiveNodeResolver;
    bool returnOnBack = false;  // Back may lead from there to the place that was left
};

std::string NameOfScene(SceneNames scene);  // by which it is loaded
// To a node of the main menu, from wherever the player is; Back returns.
void GoToMenuNode(std::string nodeName);
