#include "engine/scripting/machine.h"
#include "engine/scripting/units.h"
#include "support/engine_test.h"

namespace {

std::string heard;

// Says what it is told, and counts how often within each run.
class SayUnit : public GraphUnit {
public:
    void Define(Ports& ports) override {
        ports.ValueInput("word", "nothing");
        ports.ControlInput("say", [this](GraphRun& run) {
            heard += run.Value(*this, "word").AsText() + std::to_string(++run.Data<int>(*this)) + " ";
            return "said";
        });
        ports.ControlOutput("said");
    }
};
DESCRIBE(SayUnit) {}

class GraphTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        heard.clear();
    }
    Ref<ScriptMachine> Run(std::string_view units) {
        struct Nothing : ContentScope {
            std::vector<Object*> ById(const std::string&, int) override { return {nullptr}; }
            Ref<Object> Asset(const std::string&, const std::type_info&, int) override { return {}; }
            Object* MadeFor(const Json&) override { return nullptr; }
        } scope;
        Ref<ScriptGraph> graph = New<ScriptGraph>();
        Reading by{Dialect::Content, &scope};
        TypeOf<List<Ref<GraphUnit>>>().Read(&graph->units, Json::Parse(units), by);
        return Run(graph);
    }
    static Ref<ScriptMachine> Run(const Ref<ScriptGraph>& graph) {
        Ref<ScriptMachine> machine = SceneObject::Make("Machine")->Add<ScriptMachine>();
        machine->SetGraph(graph);
        return machine;
    }
};

TEST_F(GraphTest, UnitsFollowEachOtherAndAskForValues) {
    Run(R"([
        { "kind": "StartUnit", "name": "start", "to": { "trigger": "few?/enter" } },
        { "kind": "CompareUnit", "name": "few", "values": { "a": 3, "b": 5.5 } },
        { "kind": "IfUnit", "name": "few?", "from": { "condition": "few/less" }, "to": { "true": "a/say", "false": "b/say" } },
        { "kind": "SayUnit", "name": "a", "values": { "word": "few" }, "to": { "said": "b/say" } },
        { "kind": "SayUnit", "name": "b" }])");
    EXPECT_EQ(heard, "");
    RunFrames(3);
    EXPECT_EQ(heard, "few1 nothing1 ");
}

TEST_F(GraphTest, EachRunHasDataOfItsOwn) {
    const char* units = R"([{ "kind": "UpdateUnit", "name": "each", "to": { "trigger": "a/say" } },
                            { "kind": "SayUnit", "name": "a", "values": { "word": "x" } }])";
    Ref<ScriptMachine> first = Run(units);
    RunFrames(2);
    Ref<ScriptMachine> second = Run(first->Graph());
    RunFrames();
    first->object->SetActive(false);
    RunFrames();
    first->object->SetActive(true);  // begins anew
    second->object->SetActive(false);
    RunFrames();
    EXPECT_EQ(heard, "x1 x2 x3 x1 x2 x1 ");
}

TEST_F(GraphTest, AGraphWithinAnotherRunsAsLongAsThat) {
    Ref<ScriptGraph> inner =
        Run(R"([{ "kind": "UpdateUnit", "name": "each", "to": { "trigger": "a/say" } }, { "kind": "SayUnit", "name": "a" }])")
            ->Graph();
    Scenes::FindFirst<ScriptMachine>()->object->SetActive(false);
    Ref<SubgraphUnit> unit = New<SubgraphUnit>();
    unit->graph = inner;
    Ref<ScriptGraph> outer = New<ScriptGraph>();
    outer->units = {unit};
    Ref<ScriptMachine> machine = Run(outer);
    RunFrames(2);
    DestroyNow(machine->object);
    RunFrames();
    EXPECT_EQ(heard, "nothing1 nothing2 ");

    LogCapture log;
    outer->units = {unit};
    unit->graph = outer;
    Run(outer);
    EXPECT_TRUE(log.Has("the graph holds itself"));
}

TEST_F(GraphTest, WhatCannotWorkIsLoggedAndTheRestGoesOn) {
    LogCapture log;
    Run(R"([
        { "kind": "StartUnit", "name": "start", "to": { "trigger": "a/sing" } },
        { "kind": "StartUnit", "name": "circle", "to": { "trigger": "b/say" } },
        { "kind": "SayUnit", "name": "b", "values": { "word": 5 }, "to": { "said": "b/say" } },
        { "kind": "StartUnit", "name": "good", "to": { "trigger": "a/say" } },
        { "kind": "SayUnit", "name": "a" }])");
    EXPECT_TRUE(log.Has("start: there is no port \"a/sing\""));
    RunFrames();
    EXPECT_EQ(heard, "nothing1 ");
    EXPECT_THROW(Run(R"([{ "kind": "ScriptMachine" }])"), JsonError);
}

}  // namespace
