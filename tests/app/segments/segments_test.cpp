#include "app/boot/reference_manager_global.h"
#include "app/segments/segment_manager.h"
#include "app/segments/segment_units.h"
#include "app/segments/serialization_data_graph.h"
#include "app/segments/static_event_unit.h"
#include "engine/scripting/machine.h"
#include "engine/scripting/units.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "support/engine_test.h"

namespace {

using namespace Quenbrel;
using namespace Quenbrel::Common;

class SegmentTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        variables->SetToDefaultValues();
        Ref<SceneObject> object = SceneObject::Make("Managers");
        Ref<ReferenceManager_Global> registry = object->Add<ReferenceManager_Global>();
        registry->AwakeInit();
        manager = registry->segmentManager = object->Add<SegmentManager>();
        manager->segmentSettingsSo = settings;
        EventManager::OnEnterSegment += enter;
        EventManager::OnExitSegment += leave;
    }
    void TearDown() override {
        EventManager::OnEnterSegment -= enter;
        EventManager::OnExitSegment -= leave;
        EngineTest::TearDown();
        variables->SetToDefaultValues();
    }
    void Begin(std::initializer_list<Ref<GraphUnit>> units = {}) {
        settings->SegmentControllerGraph = New<ScriptGraph>();
        settings->SegmentControllerGraph->units = units;
        manager->InitAwake();
    }
    std::string Told() { return std::exchange(told, ""); }

    Ref<GlobalVariablesHolder_SO> variables = GlobalVariablesHolder_SO::Instance();
    Ref<SegmentSettings_SO> settings = New<SegmentSettings_SO>();
    Ref<SegmentManager> manager;
    std::string told;
    Handler<std::string> enter{[this](std::string name) { told += "+" + name; }};
    Handler<std::string> leave{[this](std::string name) { told += "-" + name; }};
};

TEST_F(SegmentTest, APlayerJoinsASegmentOnceAndLeavesItOnce) {
    Begin();
    variables->SessionCount = 4;
    manager->EnterSegment("fast");
    variables->SessionCount = 5;
    manager->EnterSegment("fast");
    EXPECT_EQ(variables->ActiveSegments.At("fast").Session, 4);
    manager->ExitSegment("fast");
    manager->ExitSegment("fast");
    EXPECT_EQ(Told(), "+fast-fast");
}

TEST_F(SegmentTest, SegmentsOfOneUnitExcludeEachOther) {
    Ref<MultiSegmentControllerUnit> unit = New<MultiSegmentControllerUnit>();
    Ref<StartUnit> start = New<StartUnit>();
    start->to["trigger"] = "which/Enter Segment s2";
    unit->name = "which";
    Begin({start, unit});
    manager->EnterSegment("s1");
    RunFrames();
    EXPECT_EQ(Told(), "+s1-s1+s2");

    for (auto [wanted, given] : {std::pair{1, 2}, {12, 10}, {3, 3}}) {
        unit->SetInputCount(wanted);
        EXPECT_EQ(unit->InputCount(), given);
        EXPECT_EQ(unit->segmentNameValue.Count(), given);
    }
    EXPECT_EQ(unit->segmentNameValue, (List<std::string>{"s1", "s2", ""}));
}

TEST_F(SegmentTest, VariablesAreKeptWithTheProgress) {
    Ref<GetSegmentationVariable> get = New<GetSegmentationVariable>();
    Ref<SetSegmentationVariable> set = New<SetSegmentationVariable>();
    get->name = "get", set->name = "set";
    get->values["defaultValue"] = 7;
    set->values["name"] = "visits", set->from["input"] = "get/value";
    Ref<StartUnit> start = New<StartUnit>();
    start->to["trigger"] = "set/assign";
    Begin({start, get, set});
    RunFrames();
    EXPECT_EQ(variables->SegmentVariables.At("visits"), Json(7));  // an empty name gives the default

    variables->SegmentVariables["visits"] = nullptr;  // nothing is a value too
    auto run = std::make_shared<GraphRun>(settings->SegmentControllerGraph);
    EXPECT_FALSE(get->IsDefined(*run));
    get->values["name"] = "visits";
    EXPECT_TRUE(get->IsDefined(*run));
    EXPECT_EQ(run->Value(*set, "input"), Json());
}

TEST_F(SegmentTest, TheGameSortsItsPlayers) {
    settings->SegmentControllerGraph = Assets::Load<SegmentSettings_SO>("SegmentSettings_SO")->SegmentControllerGraph;
    LogCapture log;
    manager->InitAwake();
    EXPECT_TRUE(log.messages.empty()) << log.messages[0];
    RunFrames(2);
    EXPECT_EQ(Told(), "+newcomer");
    for (int level : {4, 5, 6, 20}) EventManager::PlayerLevelUp(level);
    EXPECT_EQ(Told(), "-newcomer+regular-regular+veteran");
    EventManager::FuelCapacityBought({});
    EXPECT_EQ(Told(), "+fuelBuyer");
}

// --- events ---

TEST_F(SegmentTest, AnEventGivesItsArgumentsToEachRunThatListens) {
    Ref<StaticEventUnit> unit = New<StaticEventUnit>();
    unit->name = "event";
    unit->eventMember.SetTargetType("Quenbrel.Common.EventManager");
    unit->eventMember.SetName("OnCurrencyChange");
    Ports ports;
    unit->Define(ports);
    ASSERT_EQ(ports.valueOutputs.Count(), 2);
    EXPECT_TRUE(ports.valueOutputs.Contains("LocalCurrencyType : arg 0"));
    EXPECT_TRUE(ports.valueOutputs.Contains("double : arg 1"));

    Ref<SetSegmentationVariable> set = New<SetSegmentationVariable>();
    set->name = "set", set->values["name"] = "last", set->from["input"] = "event/double : arg 1";
    unit->to["trigger"] = "set/assign";
    Begin({unit, set});
    auto other = std::make_shared<GraphRun>(settings->SegmentControllerGraph);
    other->Start();
    other->Stop();
    EventManager::CurrencyChange(LocalCurrencyType::CASH, -100);
    EXPECT_EQ(variables->SegmentVariables.At("last"), Json(-100.0));

    unit->eventMember.SetName("OnNothing");
    EXPECT_FALSE(unit->eventMember.IsReflected());
    EXPECT_THROW(unit->eventMember.EventInfo(), std::invalid_argument);
}

// --- what is sent ---

TEST_F(SegmentTest, AGraphTravelsAsOneText) {
    Ref<ScriptGraph> inner = New<ScriptGraph>(), outer = New<ScriptGraph>();
    Ref<SegmentControllerUnit> segment = New<SegmentControllerUnit>();
    segment->segmentNameValue = "fast", segment->position = {3, 4}, segment->guid = "0815";
    inner->units = {segment};
    for (int i = 0; i < 2; ++i) {
        Ref<SubgraphUnit> within = New<SubgraphUnit>();
        within->graph = inner;
        outer->units.push_back(within);
    }
    Ref<RemoteConfig_SegmentData> sent = New<RemoteConfig_SegmentData>(), received = New<RemoteConfig_SegmentData>();
    sent->segments = {"fast", "slow"};
    sent->segmentController = outer;
    const SerializationDataGraph data = SerializationDataGraph::Serialize(*sent);
    ASSERT_EQ(data.refs.Count(), 2);  // the inner one once, and first
    EXPECT_EQ(data.refs[0].find("guid"), std::string::npos);
    EXPECT_EQ(data.refs[0].find("position"), std::string::npos);

    received->SetValue(CompressionHelper::Compress(data.Text()));
    EXPECT_EQ(received->segments, sent->segments);
    ASSERT_EQ(received->segmentController->units.Count(), 2);
    auto first = received->segmentController->units[0].As<SubgraphUnit>(),
         second = received->segmentController->units[1].As<SubgraphUnit>();
    EXPECT_NE(first->graph, second->graph);
    EXPECT_EQ(second->graph->units[0].As<SegmentControllerUnit>()->segmentNameValue, "fast");

    received->SetToDefaultValue();
    EXPECT_TRUE(received->segmentController);
}

TEST_F(SegmentTest, WhatCannotBeReadChangesNothing) {
    Ref<RemoteConfig_SegmentData> held = New<RemoteConfig_SegmentData>();
    held->segments = {"old"};
    auto receive = [&](const char* json, List<std::string> refs) {
        SerializationDataGraph data;
        data.json = json, data.refs = std::move(refs);
        held->SetValue(CompressionHelper::Compress(data.Text()));
    };
    EXPECT_THROW(held->SetValue("no such text"), std::exception);
    EXPECT_THROW(held->SetValue(CompressionHelper::Compress("{}")), SerializationError);
    const std::string holdsItself =
        R"({ "units": [{ "kind": "SubgraphUnit", "graph": 0 }, { "kind": "SubgraphUnit", "graph": 0 }] })";
    const char* whole = R"({ "segments": ["new"], "segmentController": 0 })";
    EXPECT_THROW(receive(whole, {holdsItself}), SerializationError);
    EXPECT_THROW(receive(whole, {R"({ "units": [{ "kind": "SegmentManager" }] })"}), SerializationError);
    EXPECT_THROW(receive(whole, {R"({ "units": [{ "kind": "SubgraphUnit", "graph": "@SegmentController" }] })"}),
                 SerializationError);
    EXPECT_EQ(held->segments, List<std::string>{"old"});

    LogCapture log;
    receive(R"({ "segments": ["new"], "segmentController": 3 })", {});
    EXPECT_TRUE(log.Has("[Deserialization] No object reference provided at index #3. Defaulting to null."));
    EXPECT_EQ(held->segments, List<std::string>{"new"});
    EXPECT_FALSE(held->segmentController);
}

}  // namespace
