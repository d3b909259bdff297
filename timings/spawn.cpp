// What it costs to put a car into the world in looks of its own, once its meshes are made: every car, for show and in every
// role of a race. TRACE=1 prints them all.
#include "../tests/support/bare_race.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/random_looks.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "measure.h"
#include "race/core/instantiate_all_cars_manager.h"
#include "race/core/race_shortcut.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/ghost/ghost_telemetry_save_manager.h"
#include "race/track/track_constants.h"
#include "race_trial.h"

namespace {

using GhostRun = decltype(AICarHolder::GhostData);

// Pairs the word that is printed with the role the car is spawned in. Without a role, SetStageFor
// leaves the race and MsToSpawn builds the helper with neither a place nor an arrival.
struct SpawnRole {
    const char* name;
    std::optional<CarPlayerType> inRace;  // none: for show
};
constexpr SpawnRole kSpawnRoles[] = {
    {"show car", std::nullopt}, {"rival", CarPlayerType::AI}, {"ghost", CarPlayerType::GHOST}, {"player", CarPlayerType::PLAYER}};

// The choice must come before the load, which is not told the race's name.
void LoadRaceWithoutTraffic(const char* name) {
    const Ref<Race_SO_Base> race = RaceShortcut::FindRace(name);
    RaceShortcut::Choose(race, RaceShortcut::FindCar(*race, "wick", 0));
    BareRace::Load(false, false);
}

// Runs the time trial past its intro with the recorder going and hands back the bytes. One
// recording serves every spawn, so it is made before the first stage is set.
GhostRun RecordShortRun() {
    LoadRaceWithoutTraffic("TimeTrial");
    BareRace::RunIntro();
    const auto recorder = ReferenceManager_RacingSystem::Instance()->ghostTelemetryManager;
    recorder->CoroutineStarter();
    // The condition never holds, so the limit of 2 is what ends the run.
    BareRace::RunUntil([] { return false; }, 2);
    return recorder->generalRaceTelemetryManager.GetBytes();
}

// Needs the race that SetStageFor has loaded: it takes the first opponent's driver, the track's
// last spawn position and, for anyone but the player, the first of the AI value holders. The
// arrival is captured by value, because the helper may call back after this function has returned.
Ref<CarInstantiateHelper> SpawnInRace(const Ref<CarDatabase_SO>& car, CarPlayerType role, const GhostRun& run,
                                      Handler<Ref<SceneObject>> onSpawned) {
    const ReferenceManager_RacingSystem& registry = *ReferenceManager_RacingSystem::Instance();
    const InstantiateAllCarsManager::Arrival arrival{.item = New<AICarHolder>(),
                                                     .variables = role == CarPlayerType::PLAYER
                                                                      ? registry.playerActiveCarDravikValuesHolder
                                                                      : registry.aiActiveCarDravikValuesHolderList[0],
                                                     .aiCount = 2};
    arrival.item->CarPlayerType = role;
    arrival.item->driver = ActiveRaceVariablesHolder_SO::Instance()->OpponentCars[0]->driver;
    arrival.item->GhostData = run;
    Transform& place = *Scenes::FindFirst<TrackConstants>()->spawnPositions.back();
    return New<CarInstantiateHelper>(car, RaceType::STREET, role, &place, onSpawned,
                                     [arrival](Ref<SceneObject> inactive) { arrival.Prepare(*inactive); });
}

// Called once for each role, before its cars; all of them then spawn on the same stage.
void SetStageFor(const SpawnRole& role) {
    if (!role.inRace) return BareRace::Leave();
    LoadRaceWithoutTraffic("StandardStreetRace");
    // A race has only one player, so its own cars make way for him.
    if (role.inRace == CarPlayerType::PLAYER) Scenes::FindFirst<InstantiateAllCarsManager>()->OnDisableInit();
}

// Until it is dressed, with the race's frames in between.
double MsToSpawn(const Ref<CarDatabase_SO>& definition, const SpawnRole& role, const GhostRun& run) {
    // The clock starts before the cloning and the choice of looks, so both are part of the cost.
    const double began = ProcessorSeconds();
    // The random looks go onto a clone, so each run begins again from the definition.
    const Ref<CarDatabase_SO> dressed = definition->CloneForRace();
    AISelectedCustomizationItems_SO::Instance()->ResetSelectedBodyColors();
    RandomCustomizationHelper::RandomizeCustomization(dressed);
    Ref<SceneObject> car;
    const auto onSpawned = [&](Ref<SceneObject> made) { car = made; };
    const auto spawner = role.inRace ? SpawnInRace(dressed, *role.inRace, run, onSpawned)
                                     : New<CarInstantiateHelper>(dressed, CarPlayerType::PLAYER, nullptr, onSpawned);
    // The callback delivers the car before it is known to be dressed, so both are awaited. When
    // the limit of 5 runs out, an error names the car and role instead of a time that means
    // nothing.
    if (!BareRace::RunUntil([&] { return car && car->Get<CarCustomizationManager>()->IsCustomizationApplied(); }, 5))
        throw std::runtime_error(definition->name + " does not come as a " + role.name);
    // Taken before the release, so clearing the car away is not counted.
    const double ms = (ProcessorSeconds() - began) * 1000;
    spawner->ReleaseInstance();
    Loop::RunFrame();
    return ms;
}

// Seven runs, each with looks drawn anew. Sorted, 7 / 2 picks index 3: from 10, 11, 11, 12, 13, 14
// and 90 comes 12, and the one slow run does not matter.
double MedianMsToSpawn(const Ref<CarDatabase_SO>& car, const SpawnRole& role, const GhostRun& run) {
    std::array<double, 7> times;
    for (double& ms : times) ms = MsToSpawn(car, role, run);
    std::ranges::sort(times);
    return times[times.size() / 2];
}

MEASURE("spawn") {
    Clocks::DriveByHand(1 / 60.0);
    StartGameOnce();
    const GhostRun run = RecordShortRun();
    List<Ref<CarDatabase_SO>> cars = AllCarsDatabase_SO::Instance()->items;
    std::ranges::copy(AllCarsDatabase_SO::Instance()->extraCars, std::back_inserter(cars));

    Figure slowest{0, ""};
    for (const SpawnRole& role : kSpawnRoles) {
        SetStageFor(role);
        for (const auto& car : cars) {
            // The unit's text carries the car and role, so the returned figure tells by itself
            // which one was slowest.
            const Figure one{MedianMsToSpawn(car, role, run), Format("ms for the slowest: {0} as a {1}", car->name, role.name)};
            if (std::getenv("TRACE")) std::puts(Format("{0,6:0.0} ms {1} as a {2}", one.value, car->name, role.name).c_str());
            // On equal times the earlier one stays.
            if (one.value > slowest.value) slowest = one;
        }
    }
    BareRace::Leave();
    return slowest;
}

}  // namespace
