#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "engine/assets/content.h"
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

    const Ref<GraphicsBenchAutoDrive> driver = GraphicsBenchAutoDrive::Install(true, 110, 1000, 2, "Lane_10", 500, false);
    EXPECT_EQ(GraphicsBenchAutoDrive::Install(false, 50, 1, 1, "", -1, true), driver);
    RunFrames(2);
    EXPECT_TRUE(PassesThroughTraffic());
    EXPECT_EQ(driver->Role(), "reset");
    EXPECT_NEAR(driver->Distance, 500, 2);

    float fastest = 0, farthestBeside = 0;
    int wrecks = 0;
    LogCapture log;
    EXPECT_TRUE(RunUntil(
        [&] {
            if (driver->Pass > 0) {
                const Vector3 beside = car->transform->Position() - driver->PathPoint(driver->Distance);
                farthestBeside = std::max(farthestBeside, beside.Flat().Length());
            }
            fastest = std::max(fastest, car->speed);
            wrecks = std::max(wrecks, Wrecks());
            return driver->Done;
        },
        200));
    for (const std::string& message : log.messages) puts(message.c_str());
    EXPECT_NEAR(fastest, 110, 5);
    EXPECT_LT(farthestBeside, 1.5f);
    EXPECT_EQ(wrecks, 0);
    EXPECT_TRUE(log.Has("AUTO pass=2 end d=150"));

    EXPECT_FALSE(PassesThroughTraffic());
    EXPECT_FALSE(car->Inputs()->overridePlayerInputs);
    EXPECT_FALSE(assist->laneFollowEnabled);
}

}  // namespace
