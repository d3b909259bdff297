/*
 * Follows the active node of a flow graph and remembers the last screen outside the store. When
 * the flow reaches the node "Store Back", the remembered screen is activated in its place. The
 * same node changes mark the start and end of a store visit for analytics, together with the last
 * button clicked.
 */
#include "ui/framework/navigation/store_back_to_previous_node.h"

#include "engine/time/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/views/flow_graph.h"
#include "services/analytics/analytics_manager.h"

void StoreBackToPreviousNode::Attach(const Ref<FlowGraph>& targetGraph) {
    // Takes the handler off the former graph first, so attaching twice does not leave two.
    Detach();
    graph = targetGraph;
    if (!graph) return;
    graph->OnActiveNodeChanged += Bind<&StoreBackToPreviousNode::OnActiveNodeChanged>(this);
    subscriptions.Add(Button::OnAnyClick, Bind<&StoreBackToPreviousNode::OnButtonAction>(this));
}

void StoreBackToPreviousNode::Detach() {
    if (graph) graph->OnActiveNodeChanged -= Bind<&StoreBackToPreviousNode::OnActiveNodeChanged>(this);
    subscriptions.Clear();
    // A visit still open is reported as closed here, for example when the controller is disabled
    // in the store.
    LeaveStore();
    graph = nullptr;
    returnNode = lastPlainScreen = nullptr;
    lastButton.clear();
}

void StoreBackToPreviousNode::OnButtonAction(Button& button) {
    lastButton = button.id.Empty() ? button.object->name : button.id.ToText();
    lastButtonTime = Time::UnscaledNow();
}

void StoreBackToPreviousNode::OnActiveNodeChanged(const Ref<FlowNode>& node) {
    if (node->name == StoreBackNodeName) return Return();
    // A node without views is no screen: passing through it changes neither the return node nor
    // the visit.
    if (node->views.empty()) return;
    // The return node stays as it was, so wandering between store nodes does not lose the way out.
    if (node->ShowsCategory(StoreViewCategory)) return EnterStore();
    LeaveStore();
    returnNode = node;
    if (!SwitchBackPortalTo(*node)) lastPlainScreen = node;
}

void StoreBackToPreviousNode::Return() {
    // Taken out, so it serves for one return. The next screen outside the store sets it again.
    const Ref<FlowNode> last = std::exchange(returnNode, nullptr);
    if (const Ref<FlowNode> screen = last && CanReturnTo(*last) ? last : lastPlainScreen)
        graph->Activate(graph->ReturnNode(screen));
}

void StoreBackToPreviousNode::EnterStore() {
    const auto analytics = AnalyticsManager::Instance();
    // The flag is set even without analytics, and a second store node in the same visit is not
    // reported again.
    if (std::exchange(inStore, true) || !analytics) return;
    // A click 1.5 s ago is reported as the trigger, one 3 s ago as an empty text.
    const bool byButton = Time::UnscaledNow() - lastButtonTime <= TriggerMaxAgeSeconds;
    analytics->LogStoreOpen(returnNode ? returnNode->name : "", byButton ? lastButton : "");
}

void StoreBackToPreviousNode::LeaveStore() {
    const auto analytics = AnalyticsManager::Instance();
    if (std::exchange(inStore, false) && analytics) analytics->LogStoreClosed();
}

Ref<PortalNode> StoreBackToPreviousNode::SwitchBackPortalTo(const FlowNode& node) const {
    for (const Ref<FlowNode>& each : graph->nodes) {
        const auto portal = each.As<PortalNode>();
        // Outputs hold the name of their target, not the node, and only the first one counts here.
        if (portal && portal->switchBack && !portal->outputs.empty() && portal->outputs[0].to == node.name) return portal;
    }
    return {};
}

// A screen that would itself lead back into the store is no way out of it.
bool StoreBackToPreviousNode::CanReturnTo(const FlowNode& node) const {
    const Ref<PortalNode> portal = SwitchBackPortalTo(node);
    // A switch-back portal without a source does not qualify either, and lastPlainScreen is used
    // instead.
    return !portal || (portal->source && !portal->source->ShowsCategory(StoreViewCategory));
}
