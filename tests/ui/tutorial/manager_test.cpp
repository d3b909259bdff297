#include "engine/time/clock.h"
#include "foundation/events/hubs.h"
#include "foundation/time/time_manager.h"
#include "tutorial_test.h"
#include "ui/tutorial/tutorial_save_database.h"

namespace {

TEST_F(TutorialTest, TheWalkOffersWhatFollowsTheCompletedGroups) {
    const auto graph = New<TutorialGroupGraph>();
    EXPECT_TRUE(graph->GetNextTutorials().empty());
    std::map<char, Ref<TutorialGroupNode>> groups;
    for (const char name : {'A', 'B', 'C', 'D'}) graph->AddNode(groups[name] = Group({name}, ""));
    for (const std::string_view ends : {"AB", "AC", "BD"}) {
        const auto transition = New<GroupTransition>();
        transition->from = groups[ends[0]];
        transition->to = groups[ends[1]];
        graph->AddTransition(transition);
    }
    graph->SetEntryNode(groups['A']);
    const std::pair<std::string, std::string> cases[] = {{"", "A"}, {"A", "CB"}, {"AB", "CD"}, {"B", ""}, {"ABCD", ""}};
    for (const auto& [completed, expected] : cases) {
        for (const auto& [name, group] : groups) group->stepGraph->IsCompleted = completed.find(name) != completed.npos;
        std::string offered;
        for (const auto& group : graph->GetNextTutorials()) offered += group->id;
        EXPECT_EQ(offered, expected) << "after " << completed;
    }

    graph->DeleteNode(groups['A']);
    EXPECT_FALSE(graph->EntryNode());
    EXPECT_EQ(graph->GetTransitions().Count(), 1);
    EXPECT_TRUE(groups['C']->previousNodes.empty());
}

TEST_F(TutorialTest, StepsThatHoldPassAtOnceAndTheFirstTransitionWins) {
    const auto group = Begin(Group("Chain", R"(
        { "id": "a", "nextNodes": [{ "to": "#b" }, { "to": "#c", "priority": 9 }] },
        { "id": "b", "nextNodes": [{ "to": "#race" }] }, { "id": "c" },
        { "id": "race", "activeScenes": ["Racing"] })"));
    EXPECT_EQ(group->ActiveNode->id, "race");
    EXPECT_FALSE(group->ActiveNode->IsEntered) << "it waits for its scene";
    EXPECT_EQ(Holder(), "Chain");
    Manager().SkipAll();
    EXPECT_EQ(Holder(), "");
    EXPECT_FALSE(Manager().isTutorialActive->Value);
}

TEST_F(TutorialTest, AListenerIsDeafWhileAnotherHoldsThePlayerUnlessItAlwaysListens) {
    const auto listener = [](const char* always) {
        return Begin(Group("Listener", R"({ "id": "wait", "isListener": true, "alwaysListener": )" + std::string(always) + R"(,
            "nextNodes": [{ "to": "#end", "conditions": [{ "kind": "OnRaceStartCondition" }] }] }, { "id": "end" })"));
    };
    std::vector<bool> told;
    listening.Add(CommonHub::OnTutorialActiveStateChanged, [&](bool active) { told.push_back(active); });
    const auto plain = listener("false"), always = listener("true");
    EXPECT_EQ(Holder(), "");

    Begin(Waiting(R"({ "kind": "OnGameOverCondition" })"));
    RaceHub::RaceStarted();
    RunFrames();
    EXPECT_FALSE(always->stepGraph->IsCompleted) << "it has heard, and waits for its turn";
    RaceHub::RaceEnd();
    RunFrames();
    EXPECT_TRUE(always->stepGraph->IsCompleted);
    EXPECT_FALSE(plain->stepGraph->IsCompleted);
    RaceHub::RaceStarted();
    RunFrames();
    EXPECT_TRUE(plain->stepGraph->IsCompleted);
    EXPECT_THAT(told, testing::ElementsAre(true, false));
}

TEST_F(TutorialTest, AFaultyStepIsLoggedOnceAndLetsThePlayerGo) {
    LogCapture log;
    Begin(Waiting(R"({ "kind": "BoolHolderOnMathCondition", "compareType": "LessThan" })",
                  R"({ "kind": "TimeScaleAction", "revertOnReturn": true })"));
    RunFrames(5);
    EXPECT_EQ(log.messages.size(), 1u);
    EXPECT_EQ(Holder(), "");
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(TutorialTest, AStandstillAndAPauseDoNotDisturbEachOther) {
    const auto freeze = [] {
        Begin(Waiting(R"({ "kind": "OnGameOverCondition" })", R"({ "kind": "TimeScaleAction", "revertOnReturn": true })"));
    };
    const auto thaw = [] {
        RaceHub::RaceEnd();
        RunFrames();
    };
    CommonHub::PauseGame(true);
    freeze();
    CommonHub::PauseGame(false);
    EXPECT_EQ(Time::Scale(), 0);
    thaw();
    EXPECT_EQ(Time::Scale(), 1);

    freeze();
    CommonHub::PauseGame(true);
    thaw();
    EXPECT_EQ(Time::Scale(), 0);
    CommonHub::PauseGame(false);
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(TutorialTest, TheSaveHoldsWhatIsCompletedOrRememberedAndDropsStrangers) {
    TutorialSaveDatabase_SO& database = *Manager().tutorialSaveDatabase_SO;
    database.Load(
        R"({"it":[{"id":"Gone","c":true,"d":{"n":1}},{"id":"Welcome","c":true},{"id":"PerfPartStageInfo","d":{"n":3}}]})");
    const Ref<TutorialStepGraph> info = database.FindItemById("PerfPartStageInfo");
    EXPECT_EQ(database.items.Count(), 3);
    EXPECT_EQ(database.SaveDataString(), R"({"it":[{"id":"Welcome","c":true},{"d":{"n":3},"id":"PerfPartStageInfo"}]})");
    EXPECT_EQ(info->GetData<float>("n"), 3.f);
    info->SetTempData("n", 4);
    EXPECT_EQ(info->GetData<int>("n"), 4);
    EXPECT_THROW(info->GetData<float>("n"), std::invalid_argument);
    info->saveData.reset();
}

TEST_F(TutorialTest, AManualTutorialTellsWhatItWasGivenAndComesOnlyOnceAtATime) {
    const auto ask = [](const char* name) {
        return CommonHub::TriggerManualTutorial(name, {{"type", "Brakes"}, {"stage", "3"}});
    };
    EXPECT_FALSE(ask("Unknown"));
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(ask("PerfPartStageInfo"));
        EXPECT_FALSE(ask("PerfPartStageInfo"));
        Settle();
        EXPECT_TRUE(Eyes::SeesText("Brakes must reach level 3"));
        EXPECT_EQ(CommonHub::GetManualTutorialData<std::string>("PerfPartStageInfo", "stage"), "3");
        Click("Tutorial/Next");
        EXPECT_EQ(Holder(), "");
    }
}

}  // namespace
