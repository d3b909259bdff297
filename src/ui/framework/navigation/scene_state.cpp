/*
 * Describes places by scene name and node resolver, so that a destination can be named before its
 * flow graph exists. The graph is handed in only when the resolver is asked.
 */
#include "ui/framework/navigation/scene_state.h"

#include "engine/ui/views/flow_graph.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/framework/core/ui_events.h"

Ref<FlowNode> FlowResolveNodeByName::ResolveNode(const FlowGraph& graph) const { return graph.Find(nodeName); }

Ref<FlowNode> FlowResolveNodeByInputButton::ResolveNode(const FlowGraph& graph) const {
    // Portals go first: the answer is the portal itself. Only when none has this button does an
    // output count, and then the answer is the node it leads to.
    for (const Ref<FlowNode>& node : graph.nodes)
        if (const auto portal = node.As<PortalNode>(); portal && portal->button == button) return portal;
    for (const Ref<FlowNode>& node : graph.nodes)
        for (const FlowOutput& output : node->outputs)
            if (output.button == button) return graph.Find(output.to);
    return {};
}

std::string NameOfScene(SceneNames scene) { return GlobalConstantsHolder_SO::Instance()->sceneNames.At(scene).SceneName; }

void GoToMenuNode(std::string nodeName) {
    const SceneState state{NameOfScene(SceneNames::Main_Menu), New<FlowResolveNodeByName>(std::move(nodeName)), true};
    // Within the menu nothing is put on the stack for the way back.
    const bool isElsewhere = !GlobalVariablesHolder_SO::Instance()->IsCurrentScene(SceneNames::Main_Menu);
    Quenbrel::UI::EventManager::GoToSceneState(state, isElsewhere, true, false, false);
}
