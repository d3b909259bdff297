// Which tutorials there are, and which of them follow each other. Each is a group, with a graph of steps of its own.
#pragma once

#include "ui/tutorial/graphs/step_graph.h"

class GroupTransition : public Transition_Base {};

class TutorialGroupNode : public Node_Base {
public:
    static constexpr int kMostStepsInOneTick = 100;  // a circle of steps that all hold goes on in the next frame

    Ref<TutorialStepGraph> stepGraph;
    bool isMainGroup = false;
    Ref<TutorialStepNode> ActiveNode;  // empty while the group does not run

    bool Tick() override;  // passes all steps whose conditions hold
    void OnEnterNode(TutorialGraph_Base&) override { ActiveNode = stepGraph->EntryNode(); }
    void OnExitNode(TutorialGraph_Base&) override;
    void LeaveStep();  // the current one, if it is entered
};

class TutorialGroupGraph : public TutorialGraphOf<TutorialGroupNode> {
public:
    using Groups = List<Ref<TutorialGroupNode>>;

    // Those that may begin now, each once. One that was passed by, since a later one is completed, is not among them.
    Groups GetNextTutorials() const { return GetNextTutorials(EntryNode()); }
    static Groups GetNextTutorials(const Ref<TutorialGroupNode>& root);
    // Walks over completed groups, the last successor first, to those whose predecessors are all completed.
    static Groups EnumerateTree(Groups stack);
};
