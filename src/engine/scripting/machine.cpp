/*
 * Runs a graph of units, frame by frame. A GraphRun gives each unit a place with its ports, set
 * outputs and data, so that several runs can share one graph. Control is pushed: Fire follows the
 * "to" connections from unit to unit. Values are pulled: an action asks Value, which follows
 * "from" back to the unit that answers. ScriptMachine makes a run when it is enabled and drops it
 * when it is disabled.
 */
#include "engine/scripting/machine.h"

#include "engine/core/log.h"

DESCRIBE(ScriptMachine) { Property("graph", &ScriptMachine::Graph, &ScriptMachine::SetGraph); }

namespace {
constexpr int kDeepest = 200;     // values within values; more can only be a circle
constexpr int kLongest = 10'000;  // units that one event sets off
}  // namespace

// All ports are defined before the first connection is checked, since a unit may lead to one that
// stands later in the list. A unit that fails here is logged and keeps its place.
GraphRun::GraphRun(const Ref<ScriptGraph>& graph) : graph(graph) {
    for (const Ref<GraphUnit>& unit : graph->units) {
        if (!unit) continue;
        places.push_back(std::make_unique<Place>());
        Place& place = *places.back();
        place.unit = unit;
        Guarded(*unit, [&] { unit->Define(place.ports); });
    }
    for (const auto& place : places) Guarded(*place->unit, [&] { CheckConnections(*place); });
}

template <class Call>
void GraphRun::Guarded(const GraphUnit& unit, Call call) {
    try {
        call();
    } catch (const std::exception& error) {
        LogError(graph->DisplayName() + ": " + (unit.name.empty() ? unit.DisplayName() : unit.name) + ": " + error.what());
    }
}

GraphRun::Place& GraphRun::PlaceOf(const GraphUnit& unit) {
    for (const auto& place : places)
        if (place->unit == &unit) return *place;
    throw std::logic_error("the unit is not part of this graph");
}

// The name is matched as a whole, up to the slash: "is new/enter" finds the unit "is new" and the
// key "enter". With equal names the first in the graph wins.
std::optional<GraphRun::Port> GraphRun::Find(const std::string& path) {
    for (const auto& place : places) {
        const std::string& name = place->unit->name;
        if (path.size() > name.size() && path[name.size()] == '/' && path.starts_with(name))
            return Port{place.get(), path.substr(name.size() + 1)};
    }
    return std::nullopt;
}

void GraphRun::CheckConnections(const Place& place) {
    const GraphUnit& unit = *place.unit;
    auto missing = [](const std::string& port) { throw std::invalid_argument("there is no port \"" + port + "\""); };
    for (const auto& [output, target] : unit.to) {
        if (!place.ports.controlOutputs.Contains(output)) missing(output);
        const auto port = Find(target);
        if (!port || !port->place->ports.controlInputs.Contains(port->key)) missing(target);
    }
    for (const auto& [input, source] : unit.from) {
        if (!place.ports.valueInputs.Contains(input)) missing(input);
        const auto port = Find(source);
        if (!port || !port->place->ports.valueOutputs.Contains(port->key)) missing(source);
    }
    for (const auto& [input, value] : unit.values)
        if (!place.ports.valueInputs.Contains(input)) missing(input);
}

// --- running ---

void GraphRun::ForUnits(void (GraphUnit::*call)(GraphRun&)) {
    // A unit may make the machine drop this run, for instance by setting another graph; the run
    // must live until the loop ends.
    const auto keep = shared_from_this();
    for (const auto& place : places) Guarded(*place->unit, [&] { (*place->unit.*call)(*this); });
}
void GraphRun::Start() {
    started = true;
    ForUnits(&GraphUnit::Start);
}
void GraphRun::Step() { ForUnits(&GraphUnit::Step); }
void GraphRun::Stop() {
    if (std::exchange(started, false)) ForUnits(&GraphUnit::Stop);
}

Json GraphRun::Value(const GraphUnit& of, const std::string& input) {
    struct Depth {
        explicit Depth(int& depth) : depth(depth) { ++depth; }
        ~Depth() { --depth; }
        int& depth;
    } within(depth);
    // The 200th nested call still passes, the 201st throws; Depth counts down again on the way
    // out, also after an error.
    if (depth > kDeepest) throw std::logic_error("its value follows from itself");

    // A connection wins over a known value, and that over the default from Define.
    if (const std::string* source = of.from.Find(input)) {
        const auto port = Find(*source);
        if (!port) throw std::invalid_argument("there is no port \"" + *source + "\"");
        const Ports::Answer* answer = port->place->ports.valueOutputs.Find(port->key);
        if (answer && *answer) return (*answer)(*this);
        return port->place->outputs[port->key];
    }
    if (const Json* value = of.values.Find(input)) return *value;
    const Json* otherwise = PlaceOf(of).ports.valueInputs.Find(input);
    return otherwise ? *otherwise : Json();
}

void GraphRun::SetOutput(const GraphUnit& of, const std::string& output, Json value) {
    PlaceOf(of).outputs[output] = std::move(value);
}

void GraphRun::Fire(const GraphUnit& of, std::string output) {
    const auto keep = shared_from_this();
    const GraphUnit* unit = &of;
    for (int steps = 0; unit && !output.empty(); ++steps) {
        const std::string* target = unit->to.Find(output);
        const auto port = target ? Find(*target) : std::nullopt;
        const Ports::Action* action = port ? port->place->ports.controlInputs.Find(port->key) : nullptr;
        if (!action) return;
        unit = port->place->unit.Get();
        // Emptied first, so that an action that throws ends the chain instead of firing the old
        // output again.
        output.clear();
        Guarded(*unit, [&] {
            // Steps 0 to 10,000 run; the next one throws, is logged and ends the loop.
            if (steps > kLongest) throw std::logic_error("it leads back to itself without end");
            output = (*action)(*this);
        });
    }
}

// --- the machine ---

void ScriptMachine::SetGraph(const Ref<ScriptGraph>& next) {
    OnDisable();
    graph = next;
    if (IsActiveAndEnabled()) OnEnable();
}
void ScriptMachine::OnEnable() {
    if (!graph) return;
    run = std::make_shared<GraphRun>(graph);
    run->Start();
}
void ScriptMachine::Update() {
    if (run) run->Step();
}
void ScriptMachine::OnDisable() {
    // The member is emptied before Stop, so that a unit that comes back to this machine meanwhile
    // finds no run to stop twice.
    if (const auto last = std::exchange(run, nullptr)) last->Stop();
}
