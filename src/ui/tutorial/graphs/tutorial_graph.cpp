/*
 * Rebuilds a graph's links after loading and keeps them in step while it is edited. Content gives
 * only the nodes with their leaving transitions; OnLoaded passes each through AddTransition, which
 * enters it in the flat list and at both ends. A deletion therefore has to clear the same three
 * places.
 */
#include "ui/tutorial/graphs/tutorial_graph.h"

#include "engine/objects/life.h"

DESCRIBE(Transition_Base) {
    FIELD(id);
    FIELD(to);
}
DESCRIBE(Node_Base) {
    FIELD(position);
    FIELD(id);
}

void TutorialGraph_Base::OnLoaded() {
    for (const Ref<Node_Base>& node : nodeList) {
        if (!node || !Accepts(*node)) throw ContentError(name + ": a node is of the wrong kind");
        // Taken out before the walk, because AddTransition appends to this same list and would
        // grow it under the loop. The order survives, which matters since the first that holds
        // wins.
        for (const Ref<Transition_Base>& transition : std::exchange(node->nextNodes, {})) {
            if (!nodeList.Contains(transition->to)) throw ContentError(name + ": a transition of " + node->id + " leads nowhere");
            transition->from = node;
            AddTransition(transition);
        }
    }
    if (!entryNode && !nodeList.empty()) entryNode = nodeList[0];
}

void TutorialGraph_Base::AddNode(const Ref<Node_Base>& node) {
    if (!Accepts(*node)) throw std::invalid_argument(node->id + " does not belong in " + DisplayName());
    nodeList.push_back(node);
}

void TutorialGraph_Base::DeleteNode(const Ref<Node_Base>& node) {
    const auto touches = [&](const Ref<Transition_Base>& transition) {
        return transition->from == node || transition->to == node;
    };
    nodeList.Remove(node);
    for (const Ref<Node_Base>& other : nodeList) {
        std::erase_if(other->previousNodes, touches);
        std::erase_if(other->nextNodes, touches);
    }
    std::erase_if(transitionList, touches);
    if (entryNode == node) entryNode = nullptr;
}

// Needs both ends set beforehand; OnLoaded fills in `from` just before the call.
void TutorialGraph_Base::AddTransition(const Ref<Transition_Base>& transition) {
    transitionList.push_back(transition);
    transition->from->nextNodes.push_back(transition);
    transition->to->previousNodes.push_back(transition);
}

void TutorialGraph_Base::DeleteTransition(const Ref<Transition_Base>& transition) {
    transitionList.Remove(transition);
    transition->from->nextNodes.Remove(transition);
    transition->to->previousNodes.Remove(transition);
}
