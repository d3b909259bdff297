// Rules as data. A graph is a set of units with ports, and what leads from one to another:
//
//     { "kind": "ScriptGraph", "units": [
//       { "kind": "StartUnit", "name": "start", "to": { "trigger": "is new/enter" } },
//       { "kind": "IfUnit", "name": "is new", "from": { "condition": "races/less" }, "to": { "true": "welcome/enterSegment" } },
//       { "kind": "CompareUnit", "name": "races", "values": { "a": 3, "b": 5 } }, ...
//
// "to": where each control output goes on; "from": where each value comes from; "values": those that are known already.
// A ScriptMachine runs it. A unit of one's own defines its ports:
//
//     void Door::Define(Ports& ports) {
//         ports.ValueInput("speed", 1);
//         ports.ControlInput("open", [this](GraphRun& run) { Open(run.Value(*this, "speed")); return "opened"; });
//         ports.ControlOutput("opened");
//     }
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/vector.h"

class GraphRun;
class ScriptGraph;

class Ports {
public:
    using Action = std::function<std::string(GraphRun&)>;  // answers the output by which it goes on; none: it ends there
    using Answer = std::function<Json(GraphRun&)>;

    void ControlInput(std::string key, Action action) { controlInputs[std::move(key)] = std::move(action); }
    void ControlOutput(std::string key) { controlOutputs.push_back(std::move(key)); }
    void ValueInput(std::string key, Json otherwise = {}) { valueInputs[std::move(key)] = std::move(otherwise); }
    void ValueOutput(std::string key, Answer answer = {}) {
        valueOutputs[std::move(key)] = std::move(answer);
    }  // none: it is set

    OrderedMap<std::string, Action> controlInputs;
    List<std::string> controlOutputs;
    OrderedMap<std::string, Json> valueInputs;
    OrderedMap<std::string, Answer> valueOutputs;
};

class GraphUnit : public Object {
public:
    std::string name;
    OrderedMap<std::string, Json> values;
    OrderedMap<std::string, std::string> from, to;  // own port: "unit/port"
    // For tools that draw graphs.
    Vector2 position;
    std::string guid;

    virtual void Define(Ports& ports) = 0;
    // Of each graph that runs. What a unit keeps for one of them stands in GraphRun::Data.
    virtual void Start(GraphRun&) {}
    virtual void Step(GraphRun&) {}
    virtual void Stop(GraphRun&) {}
};

class ScriptGraph : public DataAsset {
public:
    List<Ref<GraphUnit>> units;
};

// Another way to write and read graphs that stand in others. The newest one that exists is used.
class GraphConverter {
public:
    GraphConverter() : before(std::exchange(current, this)) {}
    GraphConverter(const GraphConverter&) = delete;
    virtual ~GraphConverter() { current = before; }
    static GraphConverter* Current() { return current; }

    virtual Json Write(const Ref<ScriptGraph>& graph) = 0;
    virtual Ref<ScriptGraph> Read(const Json& from) = 0;
    virtual void Written(Json&) {}  // a unit, before it joins the text

private:
    static inline GraphConverter* current = nullptr;
    GraphConverter* before;
};

// Units say of which kind they are.
class UnitValue : public ReferenceTo<GraphUnit> {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
};
template <>
struct ValueTypeOf<Ref<GraphUnit>> {
    using Type = UnitValue;
};

class GraphValue : public ReferenceTo<ScriptGraph> {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
};
template <>
struct ValueTypeOf<Ref<ScriptGraph>> {
    using Type = GraphValue;
};
