// What it costs to put a car into the world in looks of its own, once its meshes are made.
#include "../tests/support/bare_race.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/random_looks.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "measure.h"
#include "race_trial.h"

namespace {

// Returns once the car is spawned, dressed and released again, so that no car is left over for the
// next measurement.
void SpawnAndRelease(const Ref<CarDatabase_SO>& definition) {
    const Ref<CarDatabase_SO> dressed = definition->CloneForRace();
    AISelectedCustomizationItems_SO::Instance()->ResetSelectedBodyColors();
    RandomCustomizationHelper::RandomizeCustomization(dressed);
    Ref<SceneObject> car;
    const auto spawner =
        New<CarInstantiateHelper>(dressed, CarPlayerType::PLAYER, nullptr, [&](Ref<SceneObject> made) { car = made; });
    // The object can arrive before its looks are on, so both are waited for.
    BareRace::RunUntil([&] { return car && car->Get<CarCustomizationManager>()->IsCustomizationApplied(); });
    spawner->ReleaseInstance();
    // One more frame belongs to the measured span, so that work put off by the release counts too.
    Loop::RunFrame();
}

MEASURE("spawn") {
    Clocks::DriveByHand(1 / 60.0);
    StartGameOnce();
    double slowest = 0;
    for (const auto& car : AllCarsDatabase_SO::Instance()->items) {
        // This round is not timed: it pays for what is made once per car, and the next one is
        // measured.
        SpawnAndRelease(car);
        slowest = std::max(slowest, SecondsOf([&] { SpawnAndRelease(car); }));
    }
    Scenes::EndAll();
    Loop::RunFrame();
    return {slowest * 1000, "ms for the slowest car, with its frames and its end"};
}

}  // namespace
