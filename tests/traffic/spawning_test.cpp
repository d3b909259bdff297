#include "traffic/traffic_test.h"

TEST_F(TrafficTest, EachDensityHasItsCaps) {
    AddHighway();
    StartTraffic(TrafficDensity::Low);
    const struct {
        TrafficDensity density;
        int own, oncoming;
    } cases[] = {{TrafficDensity::Low, 2, 1},
                 {TrafficDensity::LowMedium, 4, 1},
                 {TrafficDensity::Medium, 5, 2},
                 {TrafficDensity::MediumHigh, 10, 3},
                 {TrafficDensity::High, 15, 4}};
    for (const auto& [density, own, oncoming] : cases) {
        traffic->SetDensity(density);
        EXPECT_EQ(traffic->GetEffectiveMaxCarsPerLane(1), own) << EnumName(density);
        EXPECT_EQ(traffic->GetEffectiveMaxCarsPerLane(3), oncoming) << EnumName(density);
    }
    EXPECT_FALSE(TrafficController::NextRaceDensityOverride) << "it holds for one race";
}

TEST(TrafficWallCheck, OneNeighbourIsNoWallButTwoAre) {
    EXPECT_EQ(TrafficWallCheck::ArrivalSeconds(100, 20, 45), 4);
    EXPECT_TRUE(std::isnan(TrafficWallCheck::ArrivalSeconds(100, 30, 20)));
    EXPECT_TRUE(std::isnan(TrafficWallCheck::ArrivalSeconds(100, 30, 30.4f)));
    EXPECT_EQ(TrafficWallCheck::Clearance(4, TrafficLaneSlot::Left, {{{4}, {4, 9}, {}, {}}}), 2);
    EXPECT_EQ(TrafficWallCheck::Clearance(4, TrafficLaneSlot::Left, {{{}, {4, 9}, {}, {3.5f}}}), 0.5f);
}

TEST_F(TrafficTest, ItFlowsAroundAFastPlayerAndNobodyComesNearHimOrTouches) {
    AddHighway();
    AddPlayer({12, 0, 0}, 55);
    StartTraffic(TrafficDensity::High,
                 [](TrafficController& controller) { controller.spawning.enableBehindPlayerSpawn = false; });
    std::set<Ref<TrafficCar>> known;
    int passed = 0, trucks = 0;
    for (int tick = 0; tick < 300; ++tick) {
        RunSeconds(0.2);
        for (const Ref<TrafficCar>& car : traffic->ActiveTrafficCars()) {
            if (!car->IsObjectActive()) continue;
            const Vector3 way = PlaceOf(car) - player->Position();
            if (!known.contains(car)) {
                EXPECT_GT(way.z, 140);
                ++passed;
                trucks += car->HalfLength > 3;
                EXPECT_TRUE(car->HalfLength < 3 || car->CurrentLane()->IsRightLane());
            }
            EXPECT_NEAR(PlaceOf(car).x, car->CurrentLane()->waypoints[0].x, 0.05);
            EXPECT_NEAR(PlaceOf(car).y, 0.05, 0.02);
            for (const Ref<TrafficCar>& other : traffic->ActiveTrafficCars())
                if (other != car && other->IsObjectActive())
                    ASSERT_FALSE(other->GetVehicleBounds().Overlaps(car->GetVehicleBounds()));
        }
        known = {traffic->ActiveTrafficCars().begin(), traffic->ActiveTrafficCars().end()};
        for (int lane = 0; lane < 4; ++lane)
            ASSERT_LE(traffic->Lanes().ActiveCount(lane), traffic->GetEffectiveMaxCarsPerLane(lane));
    }
    for (int lane = 0; lane < 3; ++lane) EXPECT_GE(traffic->Lanes().ActiveCount(lane), 8) << lane;
    EXPECT_GT(passed, 90);
    EXPECT_NEAR(static_cast<double>(trucks) / passed, 0.18, 0.1);
}

TEST_F(TrafficTest, ASlowPlayerIsOvertakenFromBehind) {
    AddHighway();
    AddPlayer({12, 0, 0});
    StartTraffic(TrafficDensity::Medium);
    RunSeconds(4.1);
    int overtaking = 0;
    for (const Ref<TrafficCar>& car : traffic->ActiveTrafficCars()) {
        if (car->transform->Forward().z < 0) continue;
        ++overtaking;
        EXPECT_LT(PlaceOf(car).z, 0);
    }
    EXPECT_GE(overtaking, 2);
}

TEST_F(TrafficTest, TheIntroFillsTheRoadAheadButNoReducedLaneWithoutAChance) {
    AddHighway();
    laneRoot->transform->Child(2)->Get<MergedLaneInfo>()->isReducedTrafficLane = true;
    AddPlayer({3.5f, 0, 0}, 33);
    StartTraffic(TrafficDensity::High);
    RunFrames(2);
    float& chance = const_cast<TrafficSettings_SO&>(traffic->Settings()).reducedLaneSpawnChance;
    const float usual = std::exchange(chance, 0);
    Quenbrel::InGameSystem::Events::EventManager::RaceIntroStarted();
    chance = usual;
    EXPECT_GE(traffic->Lanes().ActiveCount(0), 5);
    EXPECT_GE(traffic->Lanes().ActiveCount(1), 5);
    EXPECT_EQ(traffic->Lanes().ActiveCount(2), 0);
    for (const Ref<TrafficCar>& car : traffic->ActiveTrafficCars()) EXPECT_GE(PlaceOf(car).z, 165);
}

TEST_F(TrafficTest, TheInitialWaveOutlastsAChangeOfDensityButNotSwitchingOff) {
    AddHighway();
    AddPlayer({12, 0, 0});
    StartTraffic(TrafficDensity::High, [](TrafficController& controller) { controller.spawning.initialSpawnCount = 4; });
    EXPECT_EQ(traffic->ActiveTrafficCars().Count(), 4);
    RunSeconds(2);
    const int before = traffic->ActiveTrafficCars().Count();
    EXPECT_GT(before, 4);
    traffic->SetDensity(TrafficDensity::High);
    EXPECT_EQ(traffic->ActiveTrafficCars().Count(), before);
    traffic->SetDensityHigh();
    EXPECT_EQ(traffic->ActiveTrafficCars().Count(), 4);

    traffic->ToggleTraffic(false);
    RunSeconds(2);
    EXPECT_TRUE(TrafficCar::ActiveTrafficCars().empty());
    traffic->ToggleTraffic(true);
    EXPECT_EQ(TrafficCar::ActiveTrafficCars().size(), 4u);
}

TEST_F(TrafficTest, ThePoolGivesTheGroupThatIsFurthestBelowItsShare) {
    AddHighway();
    StartTraffic(TrafficDensity::High, [](TrafficController& controller) {
        controller.fleet = {{{"Cars", 70, {{Assets::Load<SceneObject>("TrafficMini")}, {}}},
                             {"Trucks", 30, {{Assets::Load<SceneObject>("TrafficBus"), true}}}},
                            10};
    });
    RunFrames(3);
    ASSERT_EQ(traffic->Pool().Items().Count(), 20);
    std::string kinds;
    for (int i = 0; i < 7; ++i) kinds += Spawn(0, 10 * i)->object->name[7];
    for (int i = 0; i < 4; ++i) kinds += Spawn(2, 10 * i)->object->name[7];
    EXPECT_EQ(kinds, "MMMMMMMBBBM");
    for (int i = 0; i < 5; ++i) traffic->SpawnCar(1, 10 * i, 10, false);
    EXPECT_EQ(traffic->Lanes().ActiveCount(1), 2) << "only buses are left, and they keep right";
}

TEST_F(TrafficTest, AdaptiveSpeedHoldsOnDownToTenBelowItsThreshold) {
    AddHighway();
    AddPlayer({12, 0, 0});
    StartEmptyRoad();
    traffic->AdaptiveSpeedEnabled = true;
    for (const auto [kmh, laneKmh] : {std::pair{149.9f, 100}, {151.f, 150}, {140.1f, 150}, {139.9f, 100}, {145.f, 100}}) {
        player->SetVelocity({0, 0, kmh / 3.6f});
        RunFrames(2);
        EXPECT_EQ(traffic->GetLaneSpeedKmh(1), laneKmh) << kmh;
    }
}

TEST_F(TrafficTest, WhereThePlayerIsPutBackTheRoadIsCleared) {
    AddHighway();
    AddPlayer({12, 0, 0});
    StartEmptyRoad();
    const Ref<TrafficCar> ahead = Spawn(1, WaypointAt(112)), further = Spawn(1, WaypointAt(120)),
                          beside = Spawn(0, WaypointAt(104));
    Quenbrel::InGameSystem::Events::EventManager::PlayerCarResetPlaced(laneRoot->transform, {3.5f, 0.7f, 100}, {});
    EXPECT_TRUE(ahead->IsObjectActive()) << "that was somebody else";
    Quenbrel::InGameSystem::Events::EventManager::PlayerCarResetPlaced(player->transform, {3.5f, 0.7f, 100}, {});
    EXPECT_FALSE(ahead->IsObjectActive());
    EXPECT_TRUE(further->IsObjectActive());
    EXPECT_TRUE(beside->IsObjectActive());
}
