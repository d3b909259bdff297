// Which views are shown, and what leads from one screen to the next:
//
//     { "kind": "FlowGraph", "nodes": [
//       { "name": "Home", "root": true, "views": ["Menu/Home", "Shared/Top Menu"], "outputs": [
//         { "button": "Menu/Garage", "to": "Garage" },
//         { "event": "OpenEventsView", "to": "Events" } ] },
//       { "name": "Garage", "views": ["Menu/Garage", "Shared/Top Menu"] },
//       { "kind": "PortalNode", "button": "Shared/Store", "outputs": [{ "to": "Store" }] }, ...
//
// A FlowController in the scene runs it. Views of the last node that the next one does not name hide first, then those of the
// next one show. The Back button goes the way back that the player came, unless the node has an output for "Back".
#pragma once

#include "engine/assets/asset.h"
#include "engine/objects/component.h"
#include "engine/ui/views/back_button.h"

class View;

// What leads on to another node: a click, a game event, or else time.
struct FlowOutput {
    UiName button;
    std::string event;
    float after = 0;  // seconds, unscaled
    std::string to;   // the name of a node

    bool IsTimed() const { return button.Empty() && event.empty(); }
};

class FlowNode : public Object {
public:
    std::string name;
    List<UiName> views;  // that are shown while it is active; none: the screen stays as it is
    List<FlowOutput> outputs;
    bool root = false;      // the way back ends here
    std::string returnTo;   // to come back to in its place
    std::string sceneName;  // of the scene for which it stands, for whoever follows the flow

    bool ShowsCategory(std::string_view category) const;
};

// Is entered from wherever the player is, and goes on with its first output.
class PortalNode : public FlowNode {
public:
    UiName button;
    std::string event;
    bool switchBack = false;  // the same once more leads back
    Ref<FlowNode> source;     // from where it was entered last
};

class FlowGraph : public DataAsset {
public:
    List<Ref<FlowNode>> nodes;  // the first one is the start

    const Ref<FlowNode>& Active() const { return active; }
    Event<const Ref<FlowNode>&> OnActiveNodeChanged;  // its views have begun to show

    Ref<FlowNode> Find(std::string_view name) const;
    Ref<FlowNode> ReturnNode(const Ref<FlowNode>& of) const;  // the node itself when it names no other
    bool IsRoot(const Ref<FlowNode>& node) const { return node && (node->root || node == nodes.front()); }

    void Activate(const Ref<FlowNode>& node);  // asks nobody
    void Follow(const FlowOutput& output);     // unless a view refuses to be left
    bool GoBack();                             // false: there is no way back
    void ForgetHistory() { behind.clear(); }

    // The controller does this.
    void NameMissingViews() const;  // a misspelt one would leave the screen empty
    void Begin();
    void End();
    void Step();
    void OnLoaded() override;

private:
    void OnButton(const ButtonMessage& message);
    void OnGameEvent(const std::string& event);
    void Lead(const std::function<bool(const UiName& button, const std::string& event)>& fits, bool back);
    void LeaveFor(Ref<FlowNode> next);  // by value: whoever asks for it may end meanwhile
    void Enter(PortalNode& portal);
    void Remember(const Ref<FlowNode>& before);
    void ShowViews(const FlowNode& of);

    Ref<FlowNode> active;
    Ref<FlowNode> screen;               // the last one with views
    double since = 0;                   // when the active one became so
    std::vector<Ref<FlowNode>> behind;  // the way back, the last one first to come
};

// Runs a graph while it is switched on.
class FlowController : public Component {
public:
    Ref<FlowGraph> graph;

    void Start();
    void Update();
    void OnEnable();
    void OnDisable();

private:
    bool started = false;
};
