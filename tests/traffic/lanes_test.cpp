#include "foundation/lanes/lane_root_lanes.h"
#include "traffic/lanes/lane_end_continuation_finder.h"
#include "traffic/traffic_test.h"

TEST_F(TrafficTest, LanesAreFoundInGroupsAndInBothForms) {
    auto add = [](const char* name, const Ref<SceneObject>& parent) { return SceneObject::Make(name, parent->transform); };
    add("Reverse", laneRoot);
    const Ref<SceneObject> stored = add("Stored", add("Forward", laneRoot)), loose = add("Loose", laneRoot);
    add("WP_0", loose)->transform->SetPosition({1, 2, 3});
    add("WP_0", add("Nested", add("Any name", laneRoot)));
    add("Ignored", stored);
    stored->Add<LaneWaypoints>()->SetLocalPoints({{0, 0, 0}, {0, 0, 4}});
    stored->transform->SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));

    List<Ref<Transform>> lanes;
    LaneRootLanes::Collect(LaneRootLanes::FindRoot(), lanes);
    ASSERT_EQ(lanes.Count(), 3);
    EXPECT_EQ(lanes[2]->object->name, "Nested");
    EXPECT_EQ(LaneWaypoints::Of(lanes[0]).Count(), 2);
    EXPECT_NEAR(LaneWaypoints::Of(lanes[0])[1].x, 14, 1e-4);
    EXPECT_EQ(LaneWaypoints::Of(LaneRootLanes::Find(laneRoot->transform, "Loose"))[0], (Vector3{1, 2, 3}));
    EXPECT_EQ(LaneWaypoints::Of(nullptr).Count(), 0);
}

TEST_F(TrafficTest, ALaneGoesOnOnlyOnOneThatIsNearLongEnoughAndRunsItsWay) {
    const struct {
        const char* what;
        List<Vector3> other;
        bool found;
    } cases[] = {{"straight on", Line({0, 0, 2}, {0, 0, 42}), true},
                 {"6 m away", Line({0, 0, 6}, {0, 0, 46}), false},
                 {"too short", Line({0, 0, 2}, {0, 0, 10}), false},
                 {"45 degrees off", Line({0, 0, 2}, {40, 0, 42}), false}};
    for (const auto& [what, other, found] : cases) {
        int lane = 0, waypoint = 0;
        EXPECT_EQ(LaneEndContinuationFinder::TryFind({Line({0, 0, -40}, {}), other}, 0, {}, {0, 0, 8}, 6, 0.75f, lane, waypoint),
                  found)
            << what;
        EXPECT_EQ(lane, found ? 1 : -1) << what;
    }
}

TEST_F(TrafficTest, ProgressIgnoresSmallStepsBackCatchesUpAndJumpsWhenFarOff) {
    const Ref<TrafficMergedLane> lane = New<TrafficMergedLane>();
    lane->waypoints = Line({}, {0, 0, 400});
    const struct { float carAt, progress; } cases[] = {{81.5f, 80.2f}, {72, 80.2f}, {85, 81.1f}, {100, 100}, {60, 60}};
    for (const auto& [carAt, expected] : cases) {
        LaneProgress progress;
        progress.Follow(lane.Get());
        progress.SeedFromWaypoint(10);
        EXPECT_NEAR(progress.Advance({1, 0, carAt}, 10, 0.02f), expected, 1e-3) << carAt;
    }
    EXPECT_EQ(LaneRuntimeCache::Of(*lane), LaneRuntimeCache::Of(*lane));
}

TEST_F(TrafficTest, TheControllerKnowsThePlayersSideAndTheLanesBesideACar) {
    AddHighway();
    AddPlayer({-5, 0, 100});
    player->transform->SetRotation(Quaternion::Euler(0, 180, 0));
    StartTraffic(TrafficDensity::High);
    EXPECT_EQ(traffic->PlayerSideDirection(), TrafficDirection::Reverse);
    EXPECT_EQ(traffic->GetEffectiveMaxCarsPerLane(3), 15);
    EXPECT_EQ(traffic->GetEffectiveMaxCarsPerLane(0), 4);

    Ref<TrafficMergedLane> found;
    auto beside = [&](int side) {
        return traffic->TryFindLaneOnSide(traffic->Lanes()[0], side, found, {0, 0, 50}, {0, 0, 1}, 2, 9, 0.75f);
    };
    EXPECT_FALSE(beside(-1)) << "that one is oncoming";
    ASSERT_TRUE(beside(1));
    EXPECT_EQ(found, traffic->Lanes()[1]);
}

TEST_F(TrafficTest, WithoutLanesNothingComesAndALaneWithoutInfoIsNamed) {
    AddPlayer({});
    StartTraffic(TrafficDensity::High);
    RunSeconds(2);
    EXPECT_TRUE(traffic->ActiveTrafficCars().empty());
    EXPECT_EQ(traffic->GetLaneSpeedKmh(0), 0);

    LogCapture log;
    DestroyNow(AddLane(Line({}, {0, 0, 80})));
    StartTraffic(TrafficDensity::High);
    EXPECT_TRUE(log.Has("'ForwardMiddle' şeridinde MergedLaneInfo yok"));
    EXPECT_EQ(traffic->GetLaneSpeedKmh(0), 120);
}
