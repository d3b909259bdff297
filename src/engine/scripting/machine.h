#pragma once

#include <any>

#include "engine/objects/component.h"
#include "engine/scripting/graph.h"

// One run of a graph, with all that its units know of it. It is shared, so that it outlasts what it sets off.
class GraphRun : public std::enable_shared_from_this<GraphRun> {
public:
    explicit GraphRun(const Ref<ScriptGraph>& graph);
    GraphRun(const GraphRun&) = delete;

    void Start();
    void Step();  // each frame
    void Stop();

    // For units.
    Json Value(const GraphUnit& of, const std::string& input);
    void SetOutput(const GraphUnit& of, const std::string& output, Json value);
    void Fire(const GraphUnit& of, std::string output);  // goes on from there to the end; an error is logged
    template <class T>
    T& Data(const GraphUnit& of) {  // what it keeps for this run; new at first
        std::any& data = PlaceOf(of).data;
        if (!data.has_value()) data.emplace<T>();
        return std::any_cast<T&>(data);
    }

private:
    struct Place {
        Ref<GraphUnit> unit;
        Ports ports;
        std::map<std::string, Json> outputs;  // values that were set
        std::any data;
    };
    struct Port {
        Place* place;
        std::string key;
    };
    Place& PlaceOf(const GraphUnit& unit);
    std::optional<Port> Find(const std::string& path);  // "unit/port"
    void CheckConnections(const Place& place);
    template <class Call>
    void Guarded(const GraphUnit& unit, Call call);
    void ForUnits(void (GraphUnit::*call)(GraphRun&));

    Ref<ScriptGraph> graph;
    std::vector<std::unique_ptr<Place>> places;
    int depth = 0;  // of values that ask for values
    bool started = false;
};

// Runs a graph while it is switched on.
class ScriptMachine : public Component {
public:
    const Ref<ScriptGraph>& Graph() const { return graph; }
    void SetGraph(const Ref<ScriptGraph>& next);  // begins anew

    void OnEnable();
    void Update();
    void OnDisable();

private:
    Ref<ScriptGraph> graph;
    std::shared_ptr<GraphRun> run;
};
