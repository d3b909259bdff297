#include "driver_test.h"
#include "foundation/lanes/lane_root_lanes.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/engine.h"

namespace {

using Rival = DriverTest;

TEST_F(Rival, RollsAheadOfThePlayerToTheStart) {
    StartOn("StandardStreetRace");
    ASSERT_EQ(Torvex_RivalAI::RaceRivals().size(), 4u);
    for (int i = 0; i < 4; ++i) {
        EXPECT_THAT(-Driver(i).player.lead, testing::AllOf(testing::Gt(-3), testing::Lt(45))) << i;
        EXPECT_NEAR(Kmh(Opponent(i)), Kmh(Player()), i == 1 ? 45 : 35) << i;  // the second comes from behind
        EXPECT_NEAR(Driver(i).lanes.Ahead().LateralOf(Opponent(i)->Position()), 0, 0.2) << i;
    }
}

TEST_F(Rival, GoesRoundWhatStandsInItsLaneInEveryWayOfChoosing) {
    StartOn("HeadToHead");
    const Ref<SceneObject> crate = SceneObject::Make("Crate");
    crate->transform->SetPosition(stretch->OnLane(420) + Vector3::Up());
    crate->Add<BoxCollider>()->SetSize({2, 2, 2});
    AI()->tuning.raceGapLockPassCount = 0;  // a leader would hold its line until late
    for (const auto& [plans, agility] : {std::pair(true, 1.f), {true, 1.5f}, {false, 1.f}}) {
        AI()->tuning.useRacePlanner = plans;
        Driver().row.lateralAgility = agility;
        PutDriver(0, 260, 1, 140);
        playerAt = 240;
        float slowest = 140;
        RunWithPlayerAt(100, 5, [&] { slowest = std::min(slowest, Kmh(Opponent(0))); });
        EXPECT_GT(slowest, 110) << plans << agility;
        EXPECT_LT(Opponent(0)->ToLocal(crate->transform->Position()).z, 0) << plans << agility;
    }
}

TEST_F(Rival, StopsBeforeAClosedRoad) {
    StartOn("HeadToHead");
    for (int lane = 0; lane < 3; ++lane) {
        const Ref<SceneObject> block = SceneObject::Make("Block");
        block->transform->SetPosition(stretch->OnLane(450, lane) + Vector3::Up());
        block->Add<BoxCollider>()->SetSize({3, 2, 3});
    }
    PutDriver(0, 260, 1, 140);
    float nearest = FLT_MAX;
    RunWithPlayerAt(10, 9, [&] { nearest = std::min(nearest, Opponent(0)->ToLocal(stretch->OnLane(450)).z); });
    EXPECT_THAT(nearest, testing::AllOf(testing::Gt(5), testing::Lt(25)));
}

TEST_F(Rival, FindsItsWayOnAfterASpin) {
    StartOn("HeadToHead");
    for (const float turned : {90.f, 175.f, -120.f}) {
        PutDriver(0, 200, 0, 0, turned);
        playerAt = 300;
        RunWithPlayerAt(20, 14);
        EXPECT_LT(std::abs(Driver().lanes.headingErrorDeg), 15) << turned;
        EXPECT_GT(Driver().car.SpeedKmh(), 15) << turned;
    }
}

TEST_F(Rival, WarnsOnceWithoutLanesAndDrivesWhenTheyCome) {
    StartOn("HeadToHead");
    LogCapture log;
    const Ref<Transform> root = LaneRootLanes::FindRoot();
    root->object->tag.clear();
    Driver().lanes.Forget();
    RunSeconds(2.5);
    EXPECT_EQ(
        std::ranges::count_if(log.messages, [](const auto& line) { return line.starts_with("[RivalAI] Şerit bulunamadı"); }), 1);
    root->object->tag = LaneRootLanes::RootTag;
    RunSeconds(1.1);
    EXPECT_TRUE(Driver().lanes.current);
}

TEST_F(Rival, KeepsTrafficFromAppearingBeforeIt) {
    StartOn("HeadToHead");
    PutDriver(0, 300, 1, 200);
    auto blocked = [](float right, float ahead) {
        return Torvex_RivalAI::IsTrafficSpawnBlocked(Opponent(0)->ToWorld({right, 0, ahead}), 50 / 3.6f);
    };
    EXPECT_TRUE(blocked(0, 103));
    EXPECT_FALSE(blocked(0, 105));
    EXPECT_TRUE(blocked(30, -10));
    EXPECT_FALSE(blocked(0, -20));
}

TEST_F(Rival, LeavesTheCarAsItFoundIt) {
    StartOn("HeadToHead");
    Torvex_CarController& car = *Driver().car.controller;
    RunWithPlayerAt(120, 5);
    const float torque = car.Engine()->maximumTorqueAsNM / Driver().row.engineTorqueMultiplier;
    Driver().row.engineTorqueMultiplier = 1.5f;
    Driver().start.ApplyEngineTorque();
    EXPECT_FLOAT_EQ(car.Engine()->maximumTorqueAsNM, torque * 1.5f);
    EXPECT_EQ(car.FrontAxle()->steerSpeed, AI()->tuning.axleSteerSpeed);

    AI()->OnDisableInit();
    EXPECT_FLOAT_EQ(car.Engine()->maximumTorqueAsNM, torque);
    EXPECT_NE(car.FrontAxle()->steerSpeed, AI()->tuning.axleSteerSpeed);
    EXPECT_FALSE(Torvex_RivalAI::IsRaceRivalActive());
}

TEST_F(Rival, PassesThroughACarThatPopsUpTooLateAndMeetsItAgainAfterwards) {
    StartOn("HeadToHead", true);
    RunSeconds(1);
    const Ref<TrafficCar> car = TrafficAhead();
    ASSERT_TRUE(car);
    AI()->tuning.racePopInRadius = 25;
    RunSeconds(0.05);
    Place(Opponent(0), car->transform->ToWorld({0, 0.05f, -18}), car->transform->Rotation(), car->CurrentSpeed() * 3.6f + 110);
    RunSeconds(0.05);
    EXPECT_TRUE(PassesThrough(*car));
    RunSeconds(1.5);
    EXPECT_FALSE(PassesThrough(*car));
    EXPECT_FALSE(car->IsCrashed());
}

TEST_F(Rival, GhostsOnlyFarBehindThePlayer) {
    StartOn("HeadToHead", true);
    Driver().row.ghostThroughTraffic = true;
    PutDriver(0, 150, 0, 120);
    playerAt = 260;
    RunWithPlayerAt(130, 1);
    EXPECT_TRUE(Driver().ghost.IsGhosting());
    PutDriver(0, playerAt - 10, 0, 120);
    RunWithPlayerAt(130, 0.1);
    EXPECT_FALSE(Driver().ghost.IsGhosting());
}

TEST_F(Rival, DoesNotFlyWhenItHitsTheWreckOfABus) {
    StartOn("HeadToHead", true);
    RunSeconds(1);
    const Ref<TrafficCar> wreck = TrafficAhead();
    ASSERT_TRUE(wreck);
    for (const Ref<TrafficCar>& other : List(Scenes::FindFirst<TrafficController>()->ActiveTrafficCars()))
        if (other != wreck) other->object->SetActive(false);
    wreck->Get<BoxCollider>()->SetCenter({0, 1.6f, 0});
    wreck->Get<BoxCollider>()->SetSize({2.5f, 2.8f, 10});
    wreck->Body()->SetMass(Assets::Load<SceneObject>("TrafficBus")->Get<RigidBody>()->Mass());
    for (const float aside : {1.5f, 1.8f})
        for (const float gap : {0.5f, 1.3f, 1.7f}) {
            Put(Player(), 320, 0, 120);
            Put(wreck->transform, 300, 1, 90);
            PutDriver(0, 300 - 7.5f - gap, 1, 230);
            Opponent(0)->SetPosition(Opponent(0)->ToWorld({aside, 0, 0}));
            wreck->PrepareForRearImpact(Opponent(0));
            ASSERT_TRUE(wreck->IsCrashed());
            float highest = 0;  // m
            for (const double end = Time::Now() + 1.5; Time::Now() < end; RunFrames())
                highest = std::max(highest, Opponent(0)->Position().y - Driver().lanes.Ahead().point.y);
            EXPECT_LT(highest, 2) << aside << ' ' << gap;
        }
}

TEST_F(Rival, DoesNotDriveIntoAPlayerBesideIt) {
    StartOn("HeadToHead");
    PutDriver(0, 300, 1, 120);
    Place(Player(), Opponent(0)->ToWorld({Driver().car.width + 0.1f, 0, 0}), Opponent(0)->Rotation(), 120);
    RunSeconds(0.1);
    EXPECT_TRUE(Driver().player.contact.right);
    EXPECT_EQ(Driver().car.controller->throttleInput_P, Driver().common.playerContactThrottle);
}

}  // namespace
