// What both levels of the tutorial share: nodes that transitions join. Content lists each node with the transitions that leave
// it, and the rest is derived. The state of a run lives on the nodes, so a graph runs only once at a time.
#pragma once

#include "engine/math/shapes.h"
#include "foundation/save/saveable.h"

class Node_Base;
class TutorialGraph_Base;
class TutorialManager;

class Transition_Base : public Object {
public:
    std::string id;
    Ref<Node_Base> from, to;
};

class Node_Base : public Object {
public:
    static constexpr int Width = 120, Height = 60;  // of its box in an editor

    Vector2 position;  // of that box's middle
    std::string id;
    List<Ref<Transition_Base>> previousNodes;  // that end here
    List<Ref<Transition_Base>> nextNodes;      // that begin here; the first that holds wins
    Ref<TutorialManager> tutorialManager;      // set before it is entered

    Rect GetRect() const { return {position.x - Width / 2, position.y - Height / 2, Width, Height}; }
    void SetRect(Rect rect) { position = rect.Center(); }
    void SetTutorialManager(Ref<TutorialManager> manager) { tutorialManager = std::move(manager); }

    virtual bool Tick() = 0;  // whether it is done
    virtual void OnEnterNode(TutorialGraph_Base& graph) = 0;
    virtual void OnExitNode(TutorialGraph_Base& graph) = 0;

    // `nextNodes` as the class that content means when it names none.
    template <class TTransition>
    List<Ref<TTransition>> Next() const {
        List<Ref<TTransition>> all;
        for (const Ref<Transition_Base>& transition : nextNodes) all.push_back(transition.As<TTransition>());
        return all;
    }
    template <class TTransition>
    void SetNext(const List<Ref<TTransition>>& transitions) {
        nextNodes.assign(transitions.begin(), transitions.end());
    }
};

class TutorialGraph_Base : public SaveableDataAsset {
public:
    const List<Ref<Node_Base>>& GetNodes() const { return nodeList; }
    const List<Ref<Transition_Base>>& GetTransitions() const { return transitionList; }
    const Ref<Node_Base>& GetEntryNode() const { return entryNode; }

    void AddNode(const Ref<Node_Base>& node);  // throws for one of the other level
    void DeleteNode(const Ref<Node_Base>& node);
    void AddTransition(const Ref<Transition_Base>& transition);
    void DeleteTransition(const Ref<Transition_Base>& transition);

    void OnLoaded() override;

protected:
    friend struct DescriptionOf<TutorialGraph_Base>;
    virtual bool Accepts(const Node_Base& node) const = 0;

    List<Ref<Node_Base>> nodeList;
    List<Ref<Transition_Base>> transitionList;
    Ref<Node_Base> entryNode;  // content may leave it out: the first
};
template <>
struct DescriptionOf<TutorialGraph_Base> : Description<TutorialGraph_Base> {
    void Members() override {
        FIELD(nodeList);
        FIELD(entryNode).MayBeEmpty();
    }
};

template <class TNode>
class TutorialGraphOf : public TutorialGraph_Base {
public:
    Ref<TNode> EntryNode() const { return entryNode.As<TNode>(); }
    void SetEntryNode(const Ref<TNode>& node) { entryNode = node; }
    List<Ref<TNode>> Nodes() const {
        List<Ref<TNode>> all;
        for (const Ref<Node_Base>& node : nodeList) all.push_back(node.As<TNode>());
        return all;
    }

protected:
    bool Accepts(const Node_Base& node) const override { return dynamic_cast<const TNode*>(&node); }
};
