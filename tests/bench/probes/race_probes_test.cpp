#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/gameplay_probe.h"
#include "support/race_test.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"

namespace {

using ProbesInARace = RaceTest;

TEST_F(ProbesInARace, TellHowThePoliceComeAndWhoseCarIsThePlayers) {
    Start("StandardStreetRace", {.car = "wick", .traffic = false});
    const Ref<GraphicsBenchAutoDrive> driver = GraphicsBenchAutoDrive::Install(false, 0, 0, 1, "", -1, false);
    BenchConfig config;
    config.Elp = 1;
    LogCapture log;
    GameplayProbe::InstallAll(config, driver.Get());
    EXPECT_TRUE(log.Has("ELP armed at=1.0"));
    EXPECT_TRUE(log.Has("SLOT at=start slotIs=player slot=WickCar:player:never=0 "));

    Torvex_SceneManager& cars = *Torvex_SceneManager::Instance();
    const Ref<Torvex_CarController> own = std::exchange(cars.activePlayerVehicle, nullptr);
    RunFrames(2);
    cars.activePlayerVehicle = own;
    RunSeconds(4);
    GameplayProbe::LogAll("end");
    for (const char* line :
         {"ELP trigger t=1.0", "ELP prof start", "ELP prof stop", "ELP end status=done baseMed=16.7 baseMax=16.7 max=16.7@0 ",
          "ELPF dt=16.7,", "SLOT change t=", "SLOT at=end slotIs=player"})
        EXPECT_TRUE(log.Has(line)) << line;
    GraphicsBenchAutoDrive::Uninstall();
}

}  // namespace
