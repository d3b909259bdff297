#include "race/core/reference_manager_racing_system.h"
#include "scripted_driver/scripted_driver.h"
#include "support/race_test.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

using GoodDriver = RaceTest;

TEST_F(GoodDriver, WinsTheFirstRaceInTheFirstCar) {
    Start("ch1_career/1", {.car = "wick", .level = 0});
    ScriptedDriver::TakeWheel(true);
    EXPECT_TRUE(RunUntil([] { return Registry().IsPlayerRaceOver(); }, 100));
    ScriptedDriver::TakeWheel(false);
    EXPECT_EQ(PlayerVariables().position->Value, 1);
}

}  // namespace
