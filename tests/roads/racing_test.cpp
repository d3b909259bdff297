// Stretches in real races.
#include "content/catalogue/race.h"
#include "engine/render/mesh_filter.h"
#include "foundation/events/race_flow.h"
#include "foundation/events/subscriptions.h"
#include "race/track/arrow_gates.h"
#include "roads/course/stretch.h"
#include "support/race_test.h"

// On the tightest road, against its course.
TEST_F(RaceTest, ARivalPassesEveryCheckpointInOrderAndFinishes) {
    const Ref<Stretch> stretch = Assets::Load<Stretch>("HollowpineLong1");
    const Ref<Race_SO> race = Choose("ch5_career/1", {.traffic = false}).As<Race_SO>();
    const Ref<Track_SO> usual = std::exchange(race->track, stretch);
    Load({.traffic = false});
    RunIntro();

    namespace Hub = Quenbrel::InGameSystem::Events::EventManager;
    List<int> passed;
    bool finished = false;
    Subscriptions listening;
    listening.Add(Hub::OnCheckPointPassed, [&](Ref<Transform> car, int index) {
        if (car == Opponent(0)) passed.push_back(index);
    });
    listening.Add(Hub::OnRaceIsOverForCar, [&](Ref<Transform> car, Ref<FloatVariable>) { finished |= car == Opponent(0); });
    Place(Player(), stretch->At(60).Beside(-Road::LaneOffset(1), 0.3f), stretch->At(60).Rotation(), 0);
    EXPECT_TRUE(RunUntil([&] { return finished; }, 240));
    listening.Clear();
    race->track = usual;

    ASSERT_FALSE(passed.empty());
    EXPECT_GE(passed.back(), stretch->FinishCPIndex - 1);
    EXPECT_EQ(passed.back() - passed.front() + 1, passed.Count());
}

TEST_F(RaceTest, ArrowsLightUpBeforeATightBendAndPointIntoIt) {
    ASSERT_EQ(Start("ch1_career/1", {.traffic = false})->Track()->name, "GullwashShort0");
    const auto& bends = Scenes::FindFirst<MeshSwitcherGateListener>()->switchDataArray;
    auto shown = [&](int bend) { return bends[bend].objectList[0]->SharedMesh()->name; };
    EXPECT_EQ(shown(0), "ArrowBoard");
    ASSERT_TRUE(RunUntil([&] { return shown(0) != "ArrowBoard"; }, 10));
    EXPECT_EQ(shown(0), "ArrowBoardRight");
    EXPECT_GT(Distance(Player()->Position(), bends[0].objectList[0]->transform->Position()), 300);
    EXPECT_EQ(shown(1), "ArrowBoard");
}
