// Every car at work. An error in the log fails these tests.
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/performance/performance_profile.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/ghost/ghost_telemetry_save_manager.h"
#include "support/race_test.h"
#include "vehicle_bridge/bridged_car.h"

namespace {

using RolesTest = RaceTest;
using TopSpeedTest = BridgedCarTest;

// A short time trial is recorded first, and its bytes then serve as the ghost's run in the race of
// each owned car. The ghost thus replays a run that may have been driven in another car.
TEST_F(RolesTest, EveryCarDrivesForThePlayerARivalAndAGhost) {
    Start("TimeTrial", {.traffic = false});
    // Recording is started by hand, so the two seconds after it are what the ghost data holds.
    Registry().ghostTelemetryManager->CoroutineStarter();
    RunSeconds(2);
    const auto run = Registry().ghostTelemetryManager->generalRaceTelemetryManager.GetBytes();

    const AllCarsDatabase_SO& all = *AllCarsDatabase_SO::Instance();
    for (int i = 0; i < all.items.Count(); ++i) {
        SCOPED_TRACE(all.items[i]->name);
        Choose("StandardStreetRace", {.car = all.items[i]->id});
        // Builds a competitor for the list below. The driver is borrowed from the chosen race's
        // first opponent, so Choose must come first. The ghost data is set whatever the role.
        const auto other = [&](const Ref<CarDatabase_SO>& car, CarPlayerType role) {
            const auto holder = New<AICarHolder>();
            holder->driver = Variables().OpponentCars[0]->driver;
            holder->carDatabase = car->CloneForRace();
            holder->CarPlayerType = role;
            holder->GhostData = run;
            return holder;
        };
        // The modulo goes round the extra cars again when there are fewer of them than owned ones:
        // with three, the fifth owned car (i = 4) meets extra car 1. If there were more extra cars
        // than owned ones, the last would get no turn.
        Variables().FillCarListByAI({other(all.items[i], CarPlayerType::AI),
                                     other(all.extraCars[i % all.extraCars.Count()], CarPlayerType::AI),
                                     other(all.items[i], CarPlayerType::GHOST)});
        Load({.traffic = false});
        RunIntro();
        RunSeconds(0.5);
        for (const auto& car : {Player(), Opponent(0), Opponent(1)}) EXPECT_GT(car->Get<RigidBody>()->Velocity().Length(), 5);
    }
}

TEST_F(TopSpeedTest, EveryCarChangesLanesByKeyboardWithoutASpin) {
    for (const auto& owned : AllCarsDatabase_SO::Instance()->items) {
        SCOPED_TRACE(owned->name);
        Drive(owned->name, owned->carModelSO->performanceProfile->topSpeedMaxKmh);
        // Steering one way and then the other makes the lane change. The slip angle is read just
        // as the key's 0.22 seconds are over, before the car has had time to settle.
        for (const char* key : {"<Keyboard>/d", "<Keyboard>/a"}) {
            Hold(key, 0.22);
            EXPECT_LT(SlipAngle(), 5);
            RunSeconds(0.55);
        }
        // Checked once both keys are done: the car has to end between 2 and 6 sideways and point
        // ahead again, within 1.5 either way.
        EXPECT_NEAR(Position().x, 4, 2) << "about a lane";
        EXPECT_NEAR(Heading(), 0, 1.5f);
        // The car is removed before the next pass drives another one.
        DestroyNow(object);
    }
}

}  // namespace
