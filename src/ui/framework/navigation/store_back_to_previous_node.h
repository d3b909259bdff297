// Leads from the store back to the screen from which it was entered, and reports the visits.
#pragma once

#include "engine/core/object.h"
#include "foundation/events/subscriptions.h"

class Button;
class FlowGraph;
class FlowNode;
class PortalNode;

class StoreBackToPreviousNode : public Object {
public:
    static constexpr const char* StoreBackNodeName = "Store Back";
    static constexpr const char* StoreViewCategory = "Store";
    static constexpr double TriggerMaxAgeSeconds = 2;  // an older click has not opened the store

    void Attach(const Ref<FlowGraph>& targetGraph);
    void Detach();

private:
    void OnButtonAction(Button& button);
    void OnActiveNodeChanged(const Ref<FlowNode>& node);
    void Return();
    void EnterStore();
    void LeaveStore();
    Ref<PortalNode> SwitchBackPortalTo(const FlowNode& node) const;
    bool CanReturnTo(const FlowNode& node) const;

    Ref<FlowGraph> graph;
    Ref<FlowNode> returnNode;       // the last screen before the store
    Ref<FlowNode> lastPlainScreen;  // the last one that no switch-back portal leads to
    bool inStore = false;
    std::string lastButton;
    double lastButtonTime = 0;  // s, unscaled
    Subscriptions subscriptions{this};
};
