#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "engine/assets/content.h"
#include "engine/physics/wheel_collider.h"
#include "foundation/events/hubs.h"
#include "support/race_test.h"
#include "traffic/car/traffic_car.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/driving/input.h"
#include "vehicle_bridge/assists/lane_assist.h"

namespace {

struct BenchAutoDrive : RaceTest {
    void TearDown() override {
        GraphicsBenchAutoDrive::Uninstall();
        RaceTest::TearDown();
    }
    static bool PassesThroughTraffic() { return Physics::AreLayersIgnored(LayerNamed("Torvex_Vehicle"), LayerNamed("Traffic")); }
    static int Wrecks() {
        return static_cast<int>(std::ranges::count_if(TrafficCar::ActiveTrafficCars(), &TrafficCar::IsPhysicallySimulated));
    }
};

TEST_F(BenchAutoDrive, DrivesTheSameMetresTwiceThroughTrafficAndGivesTheCarBack) {
    Start("FreeRide", {.car = "wick"});
    const Ref<Torvex_CarController> car = Player()->Get<Torvex_CarController>();
    const Ref<Torvex_RoadPathLaneAssist> assist = car->GetInChildren<Torvex_RoadPathLaneAssist>(true);
    assist->laneFollowEnabled = false;

    const Ref<GraphicsBenchAutoDrive> driver = GraphicsBenchAutoDrive::Install(true, 110, 600, 2, "Lane_10", 300, false);
    EXPECT_EQ(GraphicsBenchAutoDrive::Install(false, 50, 1, 1, "", -1, true), driver);
    driver->Follow = false;
    RunFrames(2);
    EXPECT_TRUE(PassesThroughTraffic());
    EXPECT_EQ(driver->Role(), "reset");
    EXPECT_NEAR(driver->Distance, 300, 2);

    LogCapture log;
    float fastest = 0, farthestBeside = 0;
    int wrecks = 0, resets = 0;
    listening.Add(RaceHub::OnResetPlayerCar, [&](Ref<Transform>) { ++resets; });
    const auto drive = [&] {
        if (driver->Pass > 0) {
            fastest = std::max(fastest, car->speed);
            const Vector3 beside = car->transform->Position() - driver->PathPoint(driver->Distance);
            farthestBeside = std::max(farthestBeside, beside.Flat().Length());
        }
        wrecks = std::max(wrecks, Wrecks());
        return driver->Done;
    };
    EXPECT_TRUE(RunUntil(drive, 100));
    EXPECT_NEAR(fastest, 110, 3);
    EXPECT_LT(farthestBeside, 1);
    EXPECT_EQ(wrecks, 0);
    EXPECT_EQ(resets, 0);  // as if it had turned back
    for (const char* line :
         {"AUTO pass=1 start d=300.0", "AUTO pass=1 end d=90", "AUTO pass=2 start d=300.0", "AUTO pass=2 end d=90"})
        EXPECT_TRUE(log.Has(line)) << line;

    EXPECT_FALSE(PassesThroughTraffic());
    EXPECT_FALSE(car->Inputs()->overridePlayerInputs);
    EXPECT_FALSE(assist->laneFollowEnabled);
}

TEST_F(BenchAutoDrive, ARivalAtTheStartDoesNotPushTheCarAway) {
    Start("HeadToHead", {.traffic = false});
    const Ref<GraphicsBenchAutoDrive> driver = GraphicsBenchAutoDrive::Install(true, 110, 400, 1, "", 300, false);
    RunFrames(2);
    // Just below the wheels, which are still in the air
    Place(Opponent(0), Player()->Position() - Vector3::Up() * 0.5f - Player()->Forward() * 3, Player()->Rotation(), 60);
    EXPECT_TRUE(RunUntil([&] { return driver->Pass == 1; }));
    EXPECT_NEAR(driver->Distance, 300, 0.5);
    EXPECT_FALSE(Player()->GetAllInChildren<Collider>().empty());
    for (const Ref<Collider>& collider : Player()->GetAllInChildren<Collider>())
        EXPECT_NE(collider->object->layer, LayerNamed("ResetLayer")) << "later they touch";
    for (const Ref<WheelCollider>& wheel : Player()->GetAllInChildren<WheelCollider>())
        EXPECT_EQ(wheel->object->layer, LayerNamed("Torvex_WheelCollider"));
}

TEST_F(BenchAutoDrive, WaitsForCarsThatStandAndThenPassesThroughThem) {
    Start("FreeRide", {.car = "wick"});
    const Ref<GraphicsBenchAutoDrive> driver = GraphicsBenchAutoDrive::Install(true, 110, 400, 1, "", -1, false);
    LogCapture log;
    int wrecks = 0;
    const auto drive = [&] {
        for (TrafficCar* other : TrafficCar::ActiveTrafficCars()) other->speed.SetCurrentSpeed(0);
        wrecks = std::max(wrecks, Wrecks());
        return driver->Done;
    };
    EXPECT_TRUE(RunUntil(drive, 100));
    EXPECT_TRUE(log.Has("AUTO ghostPass pass=1"));
    EXPECT_TRUE(log.Has("AUTO pass=1 end"));
    EXPECT_EQ(wrecks, 0);
}

}  // namespace
