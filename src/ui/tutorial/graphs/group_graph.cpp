/*
 * Runs the steps of one group and finds out which groups may begin. Each tick enters the current
 * step if need be, ticks it, and on success leaves it for its NextNode, until a step has to wait
 * or none is left. Leaving the group marks its step graph as completed. The walk over the groups
 * reads that mark to see what is open next.
 */
#include "ui/tutorial/graphs/group_graph.h"

#include "ui/tutorial/tutorial_manager.h"

DESCRIBE(GroupTransition) {}
DESCRIBE(TutorialGroupNode) {
    FIELD(stepGraph);
    FIELD(isMainGroup);
    Property("nextNodes", &Self::Next<GroupTransition>, &Self::SetNext<GroupTransition>);
}
DESCRIBE(TutorialGroupGraph) { Base<TutorialGraph_Base>(); }

namespace {
bool IsGroupCompleted(const Ref<Node_Base>& group) { return group.As<TutorialGroupNode>()->stepGraph->IsCompleted; }
}  // namespace

// Whatever a step calls may end the group: so it is asked anew after each call.
bool TutorialGroupNode::Tick() {
    for (int steps = 0; ActiveNode && steps < kMostStepsInOneTick; ++steps) {
        const Ref<TutorialStepNode> step = ActiveNode;
        if (!step->IsEntered) {
            // The step stays current without being entered, and is tried again with each tick
            // until a fitting scene is active.
            if (!step->IsSceneCompatible(tutorialManager->ActiveScene())) return false;
            // Before entering, because the step hands this manager to its conditions when it
            // enables them.
            step->SetTutorialManager(tutorialManager);
            step->OnEnterNode(*stepGraph);
        }
        if (!ActiveNode || !step->Tick()) break;
        LeaveStep();
        // The exit actions may have ended the group. Setting the next step regardless would bring
        // it back to life.
        if (ActiveNode) ActiveNode = step->NextNode;
    }
    return !ActiveNode;
}

void TutorialGroupNode::LeaveStep() {
    if (const Ref<TutorialStepNode> step = ActiveNode; step && step->IsEntered) step->OnExitNode(*stepGraph);
}

void TutorialGroupNode::OnExitNode(TutorialGraph_Base&) {
    ActiveNode = nullptr;
    stepGraph->IsCompleted = true;
}

// Say A is completed and leads to B and C, which both lead to D. With B completed and C not, C is
// found, while D is reached through B but turned away because C is open. The visited list lets D
// be looked at once only, and ends the walk if groups form a circle.
TutorialGroupGraph::Groups TutorialGroupGraph::EnumerateTree(Groups stack) {
    Groups visited, found;
    while (!stack.empty()) {
        const Ref<TutorialGroupNode> group = stack.back();
        stack.pop_back();
        if (!group || visited.Contains(group)) continue;
        visited.push_back(group);
        if (IsGroupCompleted(group))
            for (const auto& transition : group->nextNodes) stack.push_back(transition->to.As<TutorialGroupNode>());
        else if (std::ranges::all_of(group->previousNodes, IsGroupCompleted,
                                     [](const auto& transition) { return transition->from; }))
            found.push_back(group);
    }
    return found;
}

TutorialGroupGraph::Groups TutorialGroupGraph::GetNextTutorials(const Ref<TutorialGroupNode>& root) {
    Groups next = EnumerateTree({root});
    std::erase_if(next, [](const Ref<TutorialGroupNode>& group) {
        return std::ranges::any_of(group->nextNodes, IsGroupCompleted, [](const auto& transition) { return transition->to; });
    });
    return next;
}
