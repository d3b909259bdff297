/*
 * Takes a test through a whole race: choose, load, intro, driving and results. BareRace does the
 * loading and waiting, while the fixture adds the choice of race and car, the flag for finished
 * results and ways to move cars along the checkpoints.
 */
#include "support/race_test.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/car_database.h"
#include "engine/physics/rigid_body.h"
#include "engine/storage/preferences.h"
#include "foundation/events/hubs.h"
#include "race/core/race_shortcut.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/track/car_check_point_controller.h"
#include "support/bare_race.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

void RaceTest::SetUp() {
    EngineTest::SetUp();
    // Stored progress is deleted before the game starts, or the managers would read that of an
    // earlier test.
    Preferences::DeleteAll();
    listening.Add(RaceHub::OnGameOverSequenceFinished, [this] { resultsAreThere = true; });
    Scenes::Unload(scene);
    StartGame();
}

void RaceTest::StartGame() {
    BareRace::StartGame();
    scene = Scenes::Active();
}

void RaceTest::TearDown() {
    // The handler holds this fixture, so it is removed before the race is left and the engine torn
    // down.
    listening.Clear();
    Leave();
    EngineTest::TearDown();
}

Ref<Race_SO_Base> RaceTest::Choose(std::string_view name, const RaceOptions& options) {
    const Ref<Race_SO_Base> race = RaceShortcut::FindRace(name);
    RaceShortcut::Choose(race, RaceShortcut::FindCar(*race, options.car, options.level));
    return race;
}

void RaceTest::Leave() { BareRace::Leave(); }

void RaceTest::Load(const RaceOptions& options) {
    // Cleared before each load, so that the results of an earlier race don't end the wait for the
    // next one.
    resultsAreThere = false;
    BareRace::Load(options.traffic, options.screens);
}

void RaceTest::RunIntro() { BareRace::RunIntro(); }

Ref<Race_SO_Base> RaceTest::Start(std::string_view name, const RaceOptions& options) {
    const Ref<Race_SO_Base> race = Choose(name, options);
    Load(options);
    RunIntro();
    return race;
}

bool RaceTest::RunUntil(const std::function<bool()>& done, double mostSeconds) { return BareRace::RunUntil(done, mostSeconds); }

bool RaceTest::RunUntilResults(double mostSeconds) {
    return RunUntil([this] { return resultsAreThere; }, mostSeconds);
}

// The speed is turned from km/h into m/s, so 150 becomes about 41.7, and points where the car
// faces. Any spin is stopped, or the car would turn away from its new pose.
void RaceTest::Place(const Ref<Transform>& car, Vector3 position, Quaternion rotation, float kmh) {
    RigidBody& body = *car->Get<RigidBody>();
    car->SetPose(position, rotation);
    body.SetVelocity(rotation * Vector3::Forward() * (kmh / 3.6f));
    body.SetAngularVelocity({});
}

// Puts the car at its next checkpoint and waits until that one is counted. It gives up when this
// takes more than half a second, and stops when the player's race is over.
void RaceTest::Carry(const Ref<Transform>& car, int toCheckPoint, float kmh) {
    const Ref<CarCheckPointController> progress = car->GetInChildren<CarCheckPointController>();
    while (progress->ActiveCheckPointIndex() < toCheckPoint && !Registry().IsPlayerRaceOver()) {
        const int next = progress->nextCheckPointIndex;
        Place(car, CheckPoint(next)->Position() + Vector3::Up() * 0.05f, CheckPoint(next)->Rotation(), kmh);
        if (!RunUntil([&] { return progress->ActiveCheckPointIndex() >= next; }, 0.5)) return;
    }
}

// The last checkpoint is approached from 6 m before it, so that the car drives through. The run
// lasts as long as 8 m take at that speed: about 0.19 s at 150 km/h.
void RaceTest::CarryToFinish(const Ref<Transform>& car, float kmh) {
    Carry(car, car->GetInChildren<CarCheckPointController>()->TotalCheckpointCount() - 2, kmh);
    const Ref<Transform> last = CheckPoint(-1);
    Place(car, last->ToWorld({0, 0.05f, -6}), last->Rotation(), kmh);
    RunSeconds(8 / (kmh / 3.6));
}

ReferenceManager_RacingSystem& RaceTest::Registry() { return *ReferenceManager_RacingSystem::Instance(); }
ActiveRaceVariablesHolder_SO& RaceTest::Variables() { return *ActiveRaceVariablesHolder_SO::Instance(); }
ActiveCarDravikVariablesHolder_SO& RaceTest::PlayerVariables() { return *Registry().playerActiveCarDravikValuesHolder; }
Ref<Transform> RaceTest::Player() { return Variables().PlayerTransform(); }
Ref<Transform> RaceTest::Opponent(int index) { return Variables().OpponentCars[index]->carDatabase->RuntimeTransform; }

// The index wraps round, so -1 is the last checkpoint.
Ref<Transform> RaceTest::CheckPoint(int index) {
    return Registry().standardCheckPointColliders->CheckPointColliders.GetCheckPointTransformByIndexWithLoop(index);
}
