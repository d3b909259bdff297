/*
 * Checks the helpers that bring a car up to speed before a race, limit its steering and keep it in
 * a lane. Most tests build a car, add the assist under test while the car is inactive, wake it and
 * send the race's events through the hubs. Position, heading and speed after some seconds then
 * show what the assist did. Where only a formula matters, the assist stands on an object without a
 * car and its methods are called directly.
 */
#include "foundation/lanes/lane_waypoints.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/driving/input.h"
#include "vehicle_bridge/assists/lane_assist.h"
#include "vehicle_bridge/assists/rolling_start.h"
#include "vehicle_bridge/assists/steering_weight.h"
#include "vehicle_bridge/bridged_car.h"

namespace {

using RollingStartTest = BridgedCarTest;

TEST_F(RollingStartTest, ARaceBeginsAtTheSamePlaceHoweverLongItLoads) {
    std::vector<float> rolled;
    for (double loading : {0.2, 20.0}) {
        Build();
        const Ref<Torvex_StartRollingAssist> assist = AddPart<Torvex_StartRollingAssist>();
        assist->startSpeedKmh = 120;
        assist->initialVelocityOnly = true;
        Wake();
        RunSeconds(loading);
        // However long the loading takes, the car has to wait in its place until the scene is
        // ready.
        EXPECT_LT(Position().Flat().Length(), 0.05f);
        CommonHub::SceneReadyToPlay();
        RunSeconds(5);
        EXPECT_NEAR(car->speed, 120, 2);
        rolled.push_back(Position().z);
        // The first car must be gone before the second is built on the same spot.
        DestroyNow(object);
    }
    // 120 km/h is 33.3 m/s, which makes 167 m in five seconds.
    EXPECT_NEAR(rolled[0], 167, 4);
    EXPECT_NEAR(rolled[1], rolled[0], 1);
}

TEST_F(RollingStartTest, ItPushesTheCarStraightAheadAndHandsItOverAtTheStart) {
    Build("Wick");
    AddPart<Torvex_StartRollingAssist>();
    Wake();
    // The key stays down through both phases. The assist must ignore it until the race starts, and
    // then the same key must turn the car.
    Move("<Keyboard>/d", 1);
    CommonHub::SceneReadyToPlay();
    RunSeconds(2);
    EXPECT_NEAR(car->speed, 82, 5);
    EXPECT_NEAR(Heading(), 0, 0.1f);
    RaceHub::RaceStarted();
    RunSeconds(1);
    EXPECT_GT(Heading(), 5);
}

TEST_F(RollingStartTest, TheGearIsTheFirstThatGoesFaster) {
    Build();
    Wake();
    const List<float> reached = car->Gearbox()->TargetSpeeds();
    // At exactly the top speed of gear 1 that gear has nothing left to give, so the next one, 2,
    // is chosen.
    Torvex_StartSpeedSync::MatchWheelsAndGear(car, reached[1]);
    RunSeconds(0.3);
    EXPECT_EQ(car->Gearbox()->currentGear, 2);
}

using SteeringTest = BridgedCarTest;

TEST_F(SteeringTest, YawPowerAndWallPushGoBySpeed) {
    const Torvex_DynamicAxleSteerAngle& bare = *SceneObject::Make("Steering")->Add<Torvex_DynamicAxleSteerAngle>();
    EXPECT_FLOAT_EQ(bare.YawPower(120, false, false), 22);
    // Both flags raise the power, here to about 24.1 from a base of 17.
    EXPECT_FLOAT_EQ(bare.YawPower(320, true, true), 17 * 0.89f * 1.35f * 1.18f);
    EXPECT_FLOAT_EQ(bare.GetWallReleaseAcceleration(100), 6);
    // A straight line from 6 at 100 to 25 at 300 would give 13.6 here, so the value at 180 is
    // pinned on its own.
    EXPECT_FLOAT_EQ(bare.GetWallReleaseAcceleration(180), 13.5f);
    EXPECT_FLOAT_EQ(bare.GetWallReleaseAcceleration(300), 25);
}

TEST_F(SteeringTest, TheWheelsTurnLessAtSpeedAndAsBeforeOnceTheCarIsOff) {
    Drive("Umbrel", 270);
    const Ref<Torvex_Axle> front = car->FrontAxle();
    EXPECT_FLOAT_EQ(front->maxSteerAngle, 35);
    // The limit is written into the axle itself, so switching the car off has to put the old 40
    // back.
    object->SetActive(false);
    EXPECT_FLOAT_EQ(front->maxSteerAngle, 40);
}

TEST(SteeringWeight, RaisesOnlyTheKeysAbove100) {
    const Curve heavy =
        SteeringWeightTuning::ScaledCurve(Curve::Linear({{0, 1}, {100, 0.2f}, {200, 0.1f}}), SteeringWeight::Heavy);
    // The key at exactly 100 is left alone, and the one at 200 is raised by half, from 0.1 to
    // 0.15.
    EXPECT_FLOAT_EQ(heavy.At(100), 0.2f);
    EXPECT_FLOAT_EQ(heavy.At(200), 0.15f);
}

struct LaneAssistTest : BridgedCarTest {
    // Three lanes, each of whose points stands twice at first: those make no segments.
    void DriveAskew(bool assisted) {
        const Ref<SceneObject> root = SceneObject::Make("LaneRoot");
        root->tag = "LaneRoot";
        for (float x : {-3.5f, 0.f, 3.5f}) {
            List<Vector3>& points = SceneObject::Make("Lane", root->transform)->Add<LaneWaypoints>()->localPoints;
            // A point every 8 m. The doubled ones lie behind the start, and the assist has to get
            // past these stretches without length to find the lane.
            for (float z = -400; z < 1000; z += 8) points.insert(points.end(), z < 0 ? 2 : 1, {x, 0, z});
        }
        Build();
        AddPart<Torvex_DynamicAxleSteerAngle>();
        assist = AddPart<Torvex_RoadPathLaneAssist>();
        // Three degrees off at 50 m/s would carry the car about 13 m to the side in five seconds.
        // That is why the test without the assist expects more than 12.
        object->transform->SetLocalAngles({0, 3, 0});
        Wake();
        CommonHub::LaneAssistChanged(assisted);
        body->SetVelocity(object->transform->Forward() * 50);
        Torvex_StartSpeedSync::MatchWheelsAndGear(car, 180);
        Move("<Keyboard>/w", 1);
        RunSeconds(5);
    }
    Ref<Torvex_RoadPathLaneAssist> assist;
};

TEST_F(LaneAssistTest, ItStraightensTheCarInALane) {
    DriveAskew(true);
    EXPECT_NEAR(Heading(), 0, 0.6f);
    // The next lane is 3.5 m away, so the car may end in its own lane or in a neighbouring one,
    // but not beyond.
    EXPECT_LT(std::abs(Position().x), 4.2f);
}

TEST_F(LaneAssistTest, SwitchedOffItDoesNothing) {
    DriveAskew(false);
    EXPECT_GT(Position().x, 12);
}

TEST_F(LaneAssistTest, ItGivesWayAsThePlayerSteers) {
    assist = SceneObject::Make("Assist")->Add<Torvex_RoadPathLaneAssist>();
    EXPECT_FLOAT_EQ(assist->InputMultiplier(0.05f, 100), 1);
    EXPECT_NEAR(assist->InputMultiplier(0.5f, 100), 0.31f, 0.005f);
    // Even at full lock a small share of the help remains.
    EXPECT_FLOAT_EQ(assist->InputMultiplier(-1, 100), 0.12f);
    EXPECT_FLOAT_EQ(assist->LookAheadDistance(160), 30);
    // The bias grows with the angle, half at 11 degrees, and is capped at 1 either way. At 80
    // degrees the car is not following the lane at all, so there is no pull.
    for (auto [degrees, bias] : {std::pair(11.f, 0.5f), {-30.f, -1.f}, {80.f, 0.f}})
        EXPECT_NEAR(assist->HeadingBias(Vector3::Forward(), Quaternion::Euler(0, degrees, 0) * Vector3::Forward()), bias, 0.001f);
}

}  // namespace
