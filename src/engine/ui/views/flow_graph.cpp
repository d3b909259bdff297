#include "engine/ui/views/flow_graph.h"

#include "engine/objects/life.h"
#include "engine/time/clock.h"
#include "engine/ui/views/game_event.h"
#include "engine/ui/views/view.h"

DESCRIBE(FlowOutput) {
    FIELD(button);
    FIELD(event);
    FIELD(after);
    FIELD(to);
}
DESCRIBE(FlowNode) {
    FIELD(name);
    FIELD(views);
    FIELD(outputs);
    FIELD(root);
    FIELD(returnTo);
    FIELD(sceneName);
}
DESCRIBE(PortalNode) {
    FIELD(button);
    FIELD(event);
    FIELD(switchBack);
}
DESCRIBE(FlowGraph) { FIELD(nodes); }
DESCRIBE(FlowController) { FIELD(graph); }

bool FlowNode::ShowsCategory(std::string_view category) const {
    return std::any_of(views.begin(), views.end(), [&](const UiName& view) { return view.category == category; });
}

void FlowGraph::OnLoaded() {
    if (nodes.empty()) throw ContentError(name + ": a flow needs a node");
    for (const Ref<FlowNode>& node : nodes) {
        auto check = [&](const std::string& to) {
            if (!Find(to)) throw ContentError(name + ": \"" + node->name + "\" leads to \"" + to + "\", which is no node");
        };
        for (const FlowOutput& output : node->outputs) check(output.to);
        if (!node->returnTo.empty()) check(node->returnTo);
    }
}

Ref<FlowNode> FlowGraph::Find(std::string_view wanted) const {
    for (const Ref<FlowNode>& node : nodes)
        if (node->name == wanted) return node;
    return {};
}

Ref<FlowNode> FlowGraph::ReturnNode(const Ref<FlowNode>& of) const { return of->returnTo.empty() ? of : Find(of->returnTo); }

void FlowGraph::NameMissingViews() const {
    const List<Ref<View>> all = View::All();
    for (const Ref<FlowNode>& node : nodes)
        for (const UiName& id : node->views)
            if (std::ranges::none_of(all, [&](const Ref<View>& view) { return view->id == id; }))
                LogError(name + ": \"" + node->name + "\" shows \"" + id.ToText() + "\", which is no view");
}

void FlowGraph::Begin() {
    ButtonMessage::OnSent += Bind<&FlowGraph::OnButton>(this);
    GameEvents::OnSent += Bind<&FlowGraph::OnGameEvent>(this);
    Activate(nodes.front());
}

void FlowGraph::End() {
    ButtonMessage::OnSent -= Bind<&FlowGraph::OnButton>(this);
    GameEvents::OnSent -= Bind<&FlowGraph::OnGameEvent>(this);
    active = screen = nullptr;
    ForgetHistory();
}

// --- changes ---

void FlowGraph::Activate(const Ref<FlowNode>& node) {
    if (!node) return;
    const Ref<FlowNode> next = node;  // the reference may be one that changes here
    const Ref<FlowNode> before = std::exchange(active, next);
    since = Time::UnscaledNow();
    Remember(before);
    if (!next->views.empty()) ShowViews(*next);
    if (active == next) OnActiveNodeChanged(next);
}

// Whoever comes to a node a second time has gone back to it: the way there is forgotten.
void FlowGraph::Remember(const Ref<FlowNode>& before) {
    const auto known = std::find(behind.begin(), behind.end(), active);
    if (IsRoot(active)) behind.clear();
    else if (known != behind.end()) behind.erase(known, behind.end());
    else if (before && before != active && !before->views.empty()) behind.push_back(ReturnNode(before));
}

void FlowGraph::ShowViews(const FlowNode& of) {
    const Ref<FlowNode> last = std::exchange(screen, active);
    const List<Ref<View>> all = View::All();
    for (const Ref<View>& view : all)
        if (view && last && last->views.Contains(view->id) && !of.views.Contains(view->id)) view->Hide();
    for (const UiName& id : of.views)
        for (const Ref<View>& view : all)
            if (view && view->id == id && screen == &of) view->Show();  // a notice may have led on
}

void FlowGraph::LeaveFor(Ref<FlowNode> next) {
    if (!next) return;
    auto retry = [this, next, from = active] {
        if (active == from) LeaveFor(next);
    };
    if (screen && !next->views.empty())
        for (const Ref<View>& view : View::Shown()) {
            const bool leaves = screen->views.Contains(view->id) && !next->views.Contains(view->id);
            if (leaves && !view->GetExitAllowed(retry)) return;
        }
    Activate(next);
}

void FlowGraph::Follow(const FlowOutput& output) { LeaveFor(Find(output.to)); }

bool FlowGraph::GoBack() {
    if (behind.empty()) return false;
    LeaveFor(behind.back());
    return true;
}

void FlowGraph::Enter(PortalNode& portal) {
    const bool isThere = !portal.outputs.empty() && active == Find(portal.outputs[0].to);
    if (portal.switchBack && isThere && portal.source) return LeaveFor(portal.source);
    if (portal.outputs.empty() || isThere) return;
    portal.source = active;
    Follow(portal.outputs[0]);
}

// --- what leads on ---

void FlowGraph::OnButton(const ButtonMessage& message) {
    Lead([&](const UiName& button, const std::string&) { return !button.Empty() && message.id.Is(button); },
         message.id.name == BackButton::kName);
}
void FlowGraph::OnGameEvent(const std::string& sent) {
    Lead([&](const UiName&, const std::string& event) { return !event.empty() && event == sent; }, false);
}

void FlowGraph::Lead(const std::function<bool(const UiName&, const std::string&)>& fits, bool back) {
    if (!active) return;
    for (const FlowOutput& output : active->outputs)
        if (fits(output.button, output.event)) return Follow(output);
    for (const Ref<FlowNode>& node : nodes)
        if (auto portal = node.As<PortalNode>(); portal && fits(portal->button, portal->event)) return Enter(*portal);
    if (back) GoBack();
}

void FlowGraph::Step() {
    if (!active) return;
    for (const FlowOutput& output : active->outputs)
        if (output.IsTimed() && Time::UnscaledNow() >= since + output.after) return Follow(output);
}

// --- the controller ---

void FlowController::OnEnable() {
    if (started) graph->Begin();
}
void FlowController::Start() {
    started = true;
    graph->NameMissingViews();
    graph->Begin();
}
void FlowController::Update() { graph->Step(); }
void FlowController::OnDisable() {
    if (started) graph->End();
}
