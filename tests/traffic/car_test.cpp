#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "traffic/car/traffic_sensor.h"
#include "traffic/looks/traffic_car_showing.h"
#include "traffic/looks/traffic_car_visual_grounder.h"
#include "traffic/traffic_test.h"

TEST(TrafficSpeedModel, ItStartsNearItsCruisingSpeed) {
    for (const auto [start, expected] : {std::pair{30.f, 24.f}, {10.f, 21.25f}, {60.f, 25.f}, {0.f, 0.f}}) {
        TrafficSpeedModel model;
        model.Start(start, 25);
        EXPECT_FLOAT_EQ(model.CurrentSpeed(), expected);
    }
}

TEST(TrafficSpeedModel, ItsWishFollowsTheDistanceToItsLeader) {
    for (const auto [distance, wish] :
         {std::pair{30.f, 25.f}, {24.f, 20.f}, {18.f, 15.f}, {10.f, 15.f}, {4.5f, 13.5f}, {2.5f, 9.f}}) {
        TrafficSpeedModel model;
        model.Start(30, 25);
        model.UpdateSpeed(25, TrafficObstacle{distance, distance, 15, 15}, 0.02f);
        EXPECT_FLOAT_EQ(model.TargetSpeed(), wish) << distance;
    }
}

TEST(TrafficSpeedModel, ItTouchesNothingAtAnySpeedAndCreepsOutOfADeadlock) {
    TrafficSpeedModel model;
    model.Start(40, 30);
    float gap = 6, boldestWish = 0;
    auto drive = [&](int steps) {
        for (int step = 0; step < steps; ++step) {
            model.UpdateSpeed(30, TrafficObstacle{gap, gap, 0, 0}, 0.02f);
            boldestWish = std::max(boldestWish, model.TargetSpeed());
            gap -= model.LimitTravel(TrafficObstacle{gap, gap, 0, 0}, 0.02f);
        }
    };
    drive(20);
    EXPECT_TRUE(model.ShowsBrakeLight());
    EXPECT_LT(model.EffectiveSpeed(), model.CurrentSpeed() - 10);
    drive(200);
    EXPECT_GE(gap, 0.49f);
    EXPECT_EQ(boldestWish, 0);
    drive(150);
    EXPECT_EQ(boldestWish, 3);
}

TEST_F(TrafficTest, EveryVehicleIsWholeKnowsItsSizeAndStopsBehindAStandingCar) {
    AddHighway();
    AddPlayer({3.5f, 0, 200});
    int kinds = 0;
    for (const TrafficVehicleGroup& group : Assets::Load<TrafficController>("Traffic")->fleet.vehicleGroups)
        for (const TrafficVehicleEntry& entry : group.vehicles) {
            SCOPED_TRACE(entry.prefab->name);
            ++kinds;
            EXPECT_TRUE(EmptyReferences(*entry.prefab).empty());
            EXPECT_TRUE(entry.prefab->Get<TrafficCarVisualGrounder>()->HasAllReferences());
            EXPECT_LT(
                entry.prefab->transform->Find("Visual/Body/Near")->Get<MeshFilter>()->SharedMesh()->Parts()[0].indices.size(),
                3 * 1200u);

            StartEmptyRoad(entry.prefab->name);
            const Ref<TrafficCar> car = Spawn(1, WaypointAt(80));
            EXPECT_NEAR(car->HalfWidth, car->GetVehicleBounds().extents.x, 0.05);
            EXPECT_NEAR(car->HalfLength, car->GetVehicleBounds().extents.z, 0.05);
            RunSeconds(3.5);
            EXPECT_TRUE(car->IsBraking());
            EXPECT_GT(car->BodyPitchAngle(), 1);
            RunSeconds(3);
            EXPECT_LT(car->EffectiveSpeed(), 0.1f);
            EXPECT_GT(200 - 2.2f - car->GetVehicleBounds().High().z, 4.5f) << "the camera is there";
            EXPECT_FALSE(car->IsCrashed());
            DestroyNow(traffic->object);
        }
    EXPECT_GE(kinds, 8);
}

TEST_F(TrafficTest, InABendItKeepsItsLaneSeesOnlyThatAndGoesRoundAndRound) {
    for (const float radius : {150.f, 153.5f}) {
        List<Vector3> circle;
        for (int i = 0; i <= 120; ++i)
            circle.push_back(Quaternion::Euler(0, static_cast<float>(i) * 3, 0) * Vector3{-radius, 0, 0});
        AddLane(circle);
    }
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(0, 100), beside = Spawn(1, 103), leader = Spawn(0, 105);
    RunSeconds(0.5);
    EXPECT_EQ(car->frontSensor->DetectedTrafficCar(), leader);
    EXPECT_FALSE(beside->frontSensor->PlayerDetected());
    EXPECT_GT(car->CurrentSteerValue, 0);
    for (int tick = 0; tick < 120; ++tick) {
        RunSeconds(0.1);
        ASSERT_TRUE(car->IsObjectActive());
        ASSERT_NEAR(PlaceOf(car).Flat().Length(), 150, 0.8) << tick;
    }
    EXPECT_GT(PlaceOf(car).z, 50) << "it has crossed the seam";
}

TEST_F(TrafficTest, ItPassesACarOnTheShoulderWhicheverWayTheRoadRuns) {
    const Quaternion way = Quaternion::Euler(0, 45, 0);
    AddLane(Line({}, way * Vector3{0, 0, 400}));
    AddPlayer(way * Vector3{3.5f, 0, 100});
    player->transform->SetRotation(way);
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(0, 0);
    RunSeconds(5);
    EXPECT_NEAR(PlaceOf(car).Length(), 5 * 100 / 3.6f, 1);
}

TEST_F(TrafficTest, AtItsLanesEndItGoesOnWhereItCanAndLeavesWhereNot) {
    AddLane(Line({}, {0, 0, 80}));
    AddLane(Line({0, 0, 82}, {0, 0, 162}));
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(0, 5);
    RunSeconds(2.5);
    EXPECT_EQ(traffic->Lanes().ActiveCount(1), 1);
    EXPECT_EQ(traffic->Lanes().ActiveCount(0), 0);
    RunSeconds(2.5);
    EXPECT_FALSE(car->IsObjectActive());
}

TEST_F(TrafficTest, ARammedCarSlidesWaitsUntilThePlayerIsGoneAndDrivesOn) {
    AddHighway();
    AddPlayer({3.9f, 0, 0}, 50);
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(1, WaypointAt(24));
    RunSeconds(1.5);
    ASSERT_TRUE(car->IsCrashed());
    EXPECT_GT(player->Velocity().z, 25) << "it is no wall";
    EXPECT_LT(Distance(car->AudioAnchor()->Position(), PlaceOf(car)), 0.01f);

    player->SetVelocity({});
    RunSeconds(35);
    EXPECT_TRUE(car->IsCrashed()) << "it lies ahead of him";
    EXPECT_LT(car->Body()->Velocity().Length(), 0.2f);
    EXPECT_GT(car->transform->Up().y, 0.95f);

    car->Body()->SetPosition({6, PlaceOf(car).y, PlaceOf(car).z});  // no barrier has kept it on the road
    player->SetPosition({12, 0, PlaceOf(car).z + 20});
    RunSeconds(0.2);
    EXPECT_TRUE(car->IsRecovering());
    RunSeconds(0.35);
    EXPECT_FALSE(car->IsPhysicallySimulated());
    EXPECT_NEAR(car->CurrentSpeed(), 9, 1);
    RunSeconds(5);
    EXPECT_NEAR(PlaceOf(car).x, 3.5f, 0.3);
    EXPECT_GT(car->CurrentSpeed(), 20);
}

TEST_F(TrafficTest, AWreckThatThePlayerHasPassedBrakesToAStopBeforeItDrivesOn) {
    AddHighway();
    AddPlayer({4.9f, 0, 0}, 45);
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(1, WaypointAt(24));
    float speed = 0, passedAt = 0;
    for (const double end = Time::Now() + 30; !car->IsRecovering(); RunFrames()) {
        ASSERT_TRUE(car->IsObjectActive() && Time::Now() < end);
        speed = car->IsCrashed() ? car->Body()->Velocity().Length() : 0;
        if (passedAt == 0 && player->Position().z > PlaceOf(car).z + 8) passedAt = speed;
        if (passedAt > 0) player->SetVelocity({0, 0, speed});  // or it would be gone
    }
    EXPECT_GT(passedAt, 20);
    EXPECT_LT(speed, 1.5f) << "it stops dead";
}

TEST_F(TrafficTest, WhoRamsACarAtFullSpeedLosesAGoodPartOfIt) {
    AddHighway();
    AddPlayer({3.5f, 0, 0}, 75);
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(1, WaypointAt(24));
    RunSeconds(1);
    ASSERT_TRUE(car->IsCrashed());
    EXPECT_THAT(player->Velocity().z, testing::AllOf(testing::Gt(40), testing::Lt(60)));
}

TEST_F(TrafficTest, WhoeverKeepsTheGasBehindAWreckIsNotHeldBackByIt) {
    AddHighway();
    AddPlayer({3.5f, 0, 0}, 40);
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(1, WaypointAt(24));
    for (const double end = Time::Now() + 10; Time::Now() < end; RunFrames()) player->AddForce({0, 0, 3000});  // a weak car's pull
    EXPECT_TRUE(car->IsCrashed());
    EXPECT_GT(player->Velocity().z, 28) << "slower than the traffic";
}

TEST_F(TrafficTest, AWreckAcrossTheRoadIsSeenFromAfarAndTheQueueBehindItStandsApart) {
    AddHighway();
    AddPlayer({12, 0, 0}, 60);
    StartEmptyRoad();
    const Ref<TrafficCar> wreck = Spawn(2, WaypointAt(200));
    wreck->PrepareForRearImpact(player->transform);
    ASSERT_TRUE(wreck->IsCrashed());
    player->SetVelocity({});
    wreck->ApplyPlowKnock({}, 0);
    wreck->Body()->SetPosition({6.6f, 0, 200});  // its nearest corner lies beside the middle lane, another one in it
    wreck->Body()->SetRotation(Quaternion::Euler(0, 50, 0));
    std::vector<Ref<TrafficCar>> queue;
    for (const float z : {100.f, 80.f, 60.f, 40.f}) queue.push_back(Spawn(1, WaypointAt(z)));
    while (!queue[0]->frontSensor->PlayerDetected() && PlaceOf(queue[0]).z < 200) RunFrames();
    EXPECT_THAT(queue[0]->frontSensor->PlayerForwardDistance(), testing::AllOf(testing::Gt(45), testing::Lt(60)));
    for (const double end = Time::Now() + 12; Time::Now() < end; RunFrames())
        for (size_t i = 1; i < queue.size(); ++i)
            ASSERT_GT(PlaceOf(queue[i - 1]).z - PlaceOf(queue[i]).z, 2 * queue[i]->HalfLength + 0.5f) << i;
    EXPECT_LT(PlaceOf(queue[0]).z, 197);
}

TEST_F(TrafficTest, AWreckAndTheQueueBehindItFlashAndItIndicatesBackIntoItsLane) {
    auto shown = [](const Ref<TrafficCar>& car) {  // as its glows are told
        return static_cast<TurnSignal>(car->transform->Find("Visual/Body/Glows")->Get<Renderer>()->userValue >> 4 & 3);
    };
    AddHighway();
    AddPlayer({12, 0, 0}, 60);
    StartEmptyRoad();
    const Ref<TrafficCar> wreck = Spawn(1, WaypointAt(200)), follower = Spawn(1, WaypointAt(80));
    RunFrames(2);
    EXPECT_EQ(shown(wreck), TurnSignal::Off);
    wreck->PrepareForRearImpact(player->transform);
    wreck->ApplyPlowKnock({2.7f, 0, 0}, 0);
    player->SetVelocity({});
    RunSeconds(7);
    EXPECT_EQ(shown(wreck), TurnSignal::Hazard);
    EXPECT_EQ(shown(follower), TurnSignal::Hazard);

    player->SetPosition({12, 0, 260});
    RunSeconds(0.6);
    EXPECT_EQ(shown(wreck), TurnSignal::Left);
    RunSeconds(5);
    EXPECT_EQ(shown(wreck), TurnSignal::Off);
    EXPECT_EQ(shown(follower), TurnSignal::Off);
}

TEST_F(TrafficTest, ItLeavesFarAheadAndFarBehindThePlayer) {
    AddHighway();
    AddPlayer({12, 0, 200});
    StartEmptyRoad();
    for (const auto [z, stays] : {std::pair{16.f, false}, {24.f, true}, {792.f, true}, {808.f, false}}) {
        const Ref<TrafficCar> car = Spawn(1, WaypointAt(z));
        RunFrames(2);
        EXPECT_EQ(car->IsObjectActive(), stays) << z;
    }
}

TEST_F(TrafficTest, ItsSensorSmoothsWhatItSeesAndHoldsWhatItLosesForAMoment) {
    AddHighway();
    AddPlayer({3.5f, 0, 40});
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(1, WaypointAt(0));
    traffic->SetEnabled(false);
    TrafficSensor& sensor = *car->frontSensor;
    auto lookAt = [&](float x, float gap) {
        player->SetPosition({x, 0, sensor.transform->Position().z + gap + 2.2f});
        RunSeconds(0.2);
        sensor.ManualTick(1, true);
        return sensor.PlayerForwardDistance();
    };
    EXPECT_NEAR(lookAt(3.5f, 20), 20, 0.05);
    EXPECT_NEAR(lookAt(3.5f, 10), 18, 0.05);
    EXPECT_NEAR(sensor.EstimatedGap(), 10, 0.05);
    EXPECT_NEAR(lookAt(7, 10), 18, 0.05);
    EXPECT_EQ(lookAt(7, 10), FLT_MAX);
}

TEST_F(TrafficTest, AForeseenHitWrecksItOnlyWhenItIsHardAndDue) {
    AddHighway();
    AddPlayer({12, 0, 0});
    StartEmptyRoad();
    const Vector3 fromBehind{0, 0, -1}, fromTheSide{-1, 0, 0};
    const struct {
        Vector3 normal;
        float closing, distance;
        bool wrecks;
    } cases[] = {
        {fromBehind, 5, 0.2f, true}, {fromBehind, 5, 0.3f, false}, {fromBehind, 3, 0.1f, false}, {fromTheSide, 3, 0.1f, true}};
    for (const auto& [normal, closing, distance, wrecks] : cases) {
        const Ref<TrafficCar> car = Spawn(1, WaypointAt(80));
        player->SetVelocity(Vector3{0, 0, car->CurrentSpeed()} - normal * closing);
        car->PrepareForPlayerImpact(player, normal, distance, 0.04f);
        EXPECT_EQ(car->IsCrashed(), wrecks) << closing << " at " << distance;
        traffic->DisableAllActiveTraffic();
    }
}

TEST_F(TrafficTest, AGentlePushWrecksItInTimeAndAWreckWrecksWhomItHits) {
    AddHighway();
    AddPlayer({1.5f, 0, -1.5f});
    StartEmptyRoad();
    traffic->SetSlotSpeedOverrideKmh(TrafficLaneSlot::RightMost, 100);
    const Ref<TrafficCar> pushed = Spawn(1, WaypointAt(0)), neighbour = Spawn(2, WaypointAt(0));
    for (int frame = 0; frame < 60 && !pushed->IsCrashed(); ++frame) {
        player->SetVelocity({1, 0, pushed->CurrentSpeed()});
        RunFrames();
    }
    ASSERT_TRUE(pushed->IsBeingDraggedByPlayer());
    EXPECT_FALSE(neighbour->IsCrashed());
    pushed->ApplyPlowKnock({14, 0, 30}, 0);
    RunSeconds(0.5);
    EXPECT_TRUE(neighbour->IsCrashed());
}

TEST_F(TrafficTest, ItGivesWayToARivalForAMomentAndKeepsToItsLane) {
    AddHighway();
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(1, WaypointAt(0));
    const float mass = car->Body()->Mass();
    car->BeginRivalYield();
    car->Body()->SetRotation(Quaternion::LookRotation({1, 0, 1}));  // as a rival's corner would turn it
    RunSeconds(0.2);
    EXPECT_NEAR((car->Body()->Rotation() * Vector3::Forward()).x, 0, 0.05);
    EXPECT_EQ(car->Body()->Mass(), 10);
    EXPECT_NEAR(car->Body()->Velocity().z, 100 / 3.6f, 0.1);
    RunSeconds(0.2);
    EXPECT_FALSE(car->IsRivalYielding());
    EXPECT_EQ(car->Body()->Mass(), mass);
    EXPECT_TRUE(car->Body()->IsKinematic());
    EXPECT_NEAR(PlaceOf(car).z, 0.4f * 100 / 3.6f, 0.7);
}

TEST_F(TrafficTest, ItComesOutOfNothingAndHasMeltedAwayWhenItLeaves) {
    AddHighway();
    AddPlayer({12, 0, 0}, 70);
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(2, WaypointAt(40));
    const TrafficCarShowing& showing = *car->Get<TrafficCarShowing>();
    float shown = showing.Shown(), most = 0;
    EXPECT_EQ(shown, 0);
    for (int frame = 0; frame < 600 && car->IsObjectActive(); ++frame) {
        ASSERT_NEAR(showing.Shown(), shown, 0.05);
        shown = showing.Shown();
        most = std::max(most, shown);
        RunFrames();
    }
    EXPECT_EQ(most, 1);
    EXPECT_LT(shown, 0.05f);
    EXPECT_NEAR(player->Position().z - PlaceOf(car).z, 180, 2);
}

TEST_F(TrafficTest, ItsWheelsStandOnASlopeAndTurn) {
    Scenes::FindObject("Ground")->transform->SetRotation(Quaternion::Euler(-3, 0, 0));
    AddLane(Line({}, Quaternion::Euler(-3, 0, 0) * Vector3{0, 0, 400}));
    StartEmptyRoad();
    const Ref<TrafficCar> car = Spawn(0, 2);
    RunSeconds(2);
    const TrafficCarVisualGrounder& grounder = *car->Get<TrafficCarVisualGrounder>();
    for (const Vector3 contact : {grounder.frontLeft.contact->Position(), grounder.rearRight.contact->Position()})
        EXPECT_NEAR(contact.y, contact.z * std::tan(3 * kToRadians) - 0.015f, 0.02);
    const Transform& wheel = *grounder.rearRight.wheel->Find("Wheel");
    const Quaternion before = wheel.LocalRotation();
    RunFrames();
    EXPECT_NEAR(Angle(before, wheel.LocalRotation()), 100 / 3.6f / 60 / 0.32f * kToDegrees, 2);
}
