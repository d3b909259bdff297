// Stretches in real races.
#include "career/catalogue/race.h"
#include "engine/render/mesh_filter.h"
#include "foundation/events/race_flow.h"
#include "foundation/events/subscriptions.h"
#include "race/track/arrow_gates.h"
#include "roads/course/stretch.h"
#include "scripted_driver/scripted_driver.h"
#include "support/race_test.h"
#include "traffic/car/traffic_car.h"
#include "traffic/looks/traffic_car_showing.h"
#include "traffic/spawning/traffic_controller.h"

// On the tightest road, against its course.
TEST_F(RaceTest, ARivalPassesEveryCheckpointInOrderAndFinishes) {
    const Ref<Stretch> stretch = Assets::Load<Stretch>("HollowpineLong1");
    const Ref<Race_SO> race = Choose("ch5_career/3", {.traffic = false}).As<Race_SO>();
    const Ref<Track_SO> usual = std::exchange(race->track, stretch);
    Start("ch5_career/3", {.traffic = false});  // choosing it anew takes that stretch

    namespace Hub = Quenbrel::InGameSystem::Events::EventManager;
    List<int> passed;
    bool finished = false;
    Subscriptions listening{nullptr};
    listening.Add(Hub::OnCheckPointPassed, [&](Ref<Transform> car, int index) {
        if (car == Opponent(0)) passed.push_back(index);
    });
    listening.Add(Hub::OnRaceIsOverForCar, [&](Ref<Transform> car, Ref<FloatVariable>) { finished |= car == Opponent(0); });
    // Left alone the player's car would roll on, and might end the race.
    const auto park = [&] {
        Place(Player(), stretch->At(60).Beside(-Road::LaneOffset(1), 0.05f), stretch->At(60).Rotation(), 0);
    };
    EXPECT_TRUE(RunUntil([&] { return park(), finished; }, 240));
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

TEST_F(RaceTest, ARaceBeginsNearItsGridAndNoTrafficComesOrGoesInPlainSight) {
    const Ref<Race_SO_Base> race = Start("ch3_career/3");
    EXPECT_LT(Distance(Player()->Position(), race->Track().As<Stretch>()->OnLane(0)), 300);
    const Ref<TrafficController> traffic = Scenes::FindFirst<TrafficController>();
    EXPECT_EQ(traffic->Density(), race->TrafficDensityOverride());
    EXPECT_FALSE(traffic->spawning.enableBehindPlayerSpawn) << "rivals come from there";

    std::map<Ref<TrafficCar>, float> inSight;  // how much of each was there to be seen
    int came = 0;
    ScriptedDriver::TakeWheel(true);
    for (int frame = 0; frame < 30 * 60; ++frame) {
        for (const auto& [car, shown] : inSight) EXPECT_TRUE(car->IsObjectActive() || shown < 0.05f) << car->object->name;
        const auto before = std::exchange(inSight, {});
        for (TrafficCar* car : TrafficCar::ActiveTrafficCars()) {
            const float shown = car->Get<TrafficCarShowing>()->Shown();
            inSight[car] = car->IsVisibleToCamera() ? shown : 0;
            if (frame == 0 || before.contains(car)) continue;
            ++came;
            EXPECT_LT(shown, 0.05f);
            EXPECT_GT(Distance(car->transform->Position(), Player()->Position()), 150);
        }
        RunFrames();
    }
    ScriptedDriver::TakeWheel(false);
    EXPECT_GT(came, 5);
}

TEST_F(RaceTest, TheRoadIsFreeAtTheStartAndSomebodyComesTowardsThePlayerEvenInThinTraffic) {
    for (const char* race : {"ch1_career/1", "ch2_career/3", "ch5_career/3"}) {
        Start(race);
        std::set<Ref<TrafficCar>> met;
        float nearestAhead = 1000;
        ScriptedDriver::TakeWheel(true);
        for (int frame = 0; frame < 40 * 60; ++frame, RunFrames())
            for (TrafficCar* car : TrafficCar::ActiveTrafficCars()) {
                const Vector3 place = Player()->ToLocal(car->transform->Position());
                const bool oncoming = Dot(car->transform->Forward(), Player()->Forward()) < 0;
                if (frame == 0 && !oncoming && place.z > 0) nearestAhead = std::min(nearestAhead, place.z);
                if (oncoming && std::abs(place.z) < 5) met.insert(car);
            }
        ScriptedDriver::TakeWheel(false);
        EXPECT_GT(nearestAhead, 80) << race;
        EXPECT_GE(met.size(), 3) << race;
    }
}
