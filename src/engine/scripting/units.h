// The units that every graph can use.
#pragma once

#include "engine/scripting/graph.h"

class StartUnit : public GraphUnit {  // "trigger": once, in the first frame
public:
    void Define(Ports& ports) override { ports.ControlOutput("trigger"); }
    void Step(GraphRun& run) override;
};

class UpdateUnit : public GraphUnit {  // "trigger": each frame
public:
    void Define(Ports& ports) override { ports.ControlOutput("trigger"); }
    void Step(GraphRun& run) override;
};

class IfUnit : public GraphUnit {  // "enter" goes on with "true" or "false", by "condition"
public:
    void Define(Ports& ports) override;
};

class CompareUnit : public GraphUnit {  // "a" and "b", two numbers or two texts: "less", "equal", "greater"
public:
    void Define(Ports& ports) override;
};

class SubgraphUnit : public GraphUnit {  // another graph, which runs as long as this one
public:
    Ref<ScriptGraph> graph;

    void Define(Ports&) override {}
    void Start(GraphRun& run) override;
    void Step(GraphRun& run) override;
    void Stop(GraphRun& run) override;
};
