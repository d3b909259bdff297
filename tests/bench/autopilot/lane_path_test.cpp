#include "bench/autopilot/lane_path.h"
#include "bench/autopilot/driving_laws.h"
#include "foundation/lanes/lane_waypoints.h"
#include "support/engine_test.h"
#include "traffic/lanes/merged_lane_info.h"

namespace {

List<Vector3> Straight(float x, float length) {
    List<Vector3> points;
    for (float z = 0; z <= length; z += 10) points.push_back({x, 0, z});
    return points;
}

TEST(LanePath, GoesRound) {
    const List<Vector3> square{{0, 0, 0}, {0, 0, 100}, {100, 0, 100}, {100, 0, 0}, {19.9f, 0, 0}};
    const LanePath path(square);
    EXPECT_TRUE(path.IsLoop());
    EXPECT_FALSE(LanePath({{0, 0, 0}, {0, 0, 100}, {20, 0, 0}}).IsLoop());
    EXPECT_EQ(path.SamplePath(150), Vector3(50, 0, 100));
    EXPECT_LT(Distance(path.SamplePath(path.Length() + 30), {0, 0, 30}), 0.01f);
    EXPECT_LT(Distance(path.SamplePath(-10), {29.9f, 0, 0}), 0.01f);
    // From the last piece on to the first.
    EXPECT_EQ(path.Closest({-1, 0, 10}, 3), 0);
    EXPECT_FLOAT_EQ(path.DistanceAt({-1, 0, 10}, 0), 10);
}

TEST(LanePath, FindsACarThatWasPutFarAway) {
    const LanePath path(Straight(0, 3000));
    EXPECT_EQ(path.Closest({2, 0, 2005}, 10), 200);
    EXPECT_EQ(path.Closest({2, 0, 2005}), 200);
    EXPECT_EQ(LanePath().Closest({}), -1);
}

struct LaneChoice : EngineTest {
    void SetUp() override {
        EngineTest::SetUp();
        root = SceneObject::Make("LaneRoot");
        root->tag = "LaneRoot";
        AddLane("Forward_Left", 0, TrafficDirection::Forward);
        AddLane("Forward_Middle", 3.5f, TrafficDirection::Forward);
        AddLane("Reverse_Middle", -8, TrafficDirection::Reverse);
        AddLane("Short", 40, TrafficDirection::Forward, 100);
        car = SceneObject::Make("Car")->transform;
        car->SetPosition({1, 0, 50});
    }
    void AddLane(const std::string& name, float x, TrafficDirection direction, float length = 1000) {
        const Ref<SceneObject> lane = SceneObject::Make(name, root->transform);
        lane->Add<LaneWaypoints>()->SetLocalPoints(Straight(x, length));
        lane->Add<MergedLaneInfo>()->direction = direction;
    }
    Ref<SceneObject> root;
    Ref<Transform> car;
};

TEST_F(LaneChoice, TakesTheLaneThatIsAskedForOnThePlayersSide) {
    using enum TrafficDirection;
    const struct {
        const char* lane;
        std::optional<TrafficDirection> side;
        const char* info;
        bool found;
    } cases[] = {
        {"", Forward, "laneRoot=Forward_Left pts=101 length=1000m side=Forward dot=1.00 cross=1.0 againstFlow=False loop=False",
         true},
        {"", Reverse, "laneRoot=Reverse_Middle pts=101", true},
        {"Lane_10", Forward, "laneRoot=Forward_Middle pts=101", true},
        {"Lane_10", Reverse, "laneRoot=Reverse_Middle pts=101", true},
        {"Lane_10", {}, "laneRoot=Forward_Middle pts=101 length=1000m side=? ", true},
        {"Forward_Left", Reverse, "lane Forward_Left dir=Forward != side=Reverse", false},
        {"Lane_7", Forward, "lane Lane_7 not found", false},
        {"Short", Forward, "laneRoot=Short pts=11 length=100m", false},
    };
    for (const auto& one : cases) {
        const LanePick pick = PickLane(one.lane, one.side, *car);
        EXPECT_TRUE(pick.info.starts_with(one.info)) << pick.info;
        EXPECT_EQ(!pick.path.Points().empty(), one.found) << one.info;
    }
    car->SetLocalAngles({0, 180, 0});
    EXPECT_TRUE(PickLane("", Forward, *car).againstFlow);
    root->tag = "";
    EXPECT_EQ(PickLane("", Forward, *car).info, "no LaneRoot");
}

TEST(DrivingLaws, GiveTheFiguresOfAGoodDriver) {
    const LateralOffset offset{3, 1000, 1100};
    EXPECT_FLOAT_EQ(offset.At(1050), 1.875f);
    EXPECT_EQ(offset.At(999), 0);
    EXPECT_FLOAT_EQ((LateralOffset{-3, 1000, 2000}.At(1500)), -3);

    EXPECT_EQ(BendSpeed(0), INFINITY);
    EXPECT_NEAR(BendSpeed(90), 35.2f, 0.05f);
    EXPECT_NEAR(FollowSpeed(110, 100, 80, 30), 32.8f, 0.05f);
    EXPECT_EQ(FollowSpeed(110, 50, 200, 60), 110);

    // The lane is 10 m to the right: full correction, which fades above 125 km/h.
    EXPECT_NEAR(SteeringTowards({0, 0, 20}, {10, 0, 0}, 100, 40) * 40, 10, 0.01f);
    EXPECT_NEAR(SteeringTowards({0, 0, 20}, {10, 0, 0}, 250, 40) * 40, 2.5f, 0.01f);
    EXPECT_LT(SteeringTowards({-5, 0, 20}, {}, 100, 40), 0);

    EXPECT_EQ(PedalsFor(110, 60, false).throttle, 1);
    EXPECT_NEAR(PedalsFor(60, 75, false).brake, 0.6f, 0.001f);
    EXPECT_EQ(PedalsFor(105, 110, false).brake, 0);
    EXPECT_FLOAT_EQ(PedalsFor(10, 12, true).brake, 0.6f);
    EXPECT_EQ(PedalsFor(0, 2, true).brake, 0);
}

}  // namespace
