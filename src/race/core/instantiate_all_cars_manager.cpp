/*
 * Requests the cars of a race, gives each its data as it loads and reports when all are ready.
 * InstantiateAllCars makes one helper per car, whose callback runs Arrival::Prepare on the loaded
 * object. OnCarSpawned collects the cars that announce themselves, and when there are as many as
 * helpers, the hub is told a frame later. OnEnableInit has to come first, or those announcements
 * are missed.
 */
#include "race/core/instantiate_all_cars_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/race.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/coroutine_helper.h"
#include "presentation/driver/ai_driver.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/ghost/general_race_telemetry.h"
#include "race/track/track_constants.h"
#include "vehicle_bridge/proxy/ai_proxy.h"
#include "vehicle_bridge/proxy/ghost_proxy.h"

DESCRIBE(InstantiateAllCarsManager) {}

void InstantiateAllCarsManager::OnEnableInit() {
    subscriptions.Add(CarHub::OnCustomizationApplied, Bind<&InstantiateAllCarsManager::OnCarSpawned>(this));
    subscriptions.Add(InGameHub::OnReleaseRaceWorld, Bind<&InstantiateAllCarsManager::ReleaseCars>(this));
}

void InstantiateAllCarsManager::OnDisableInit() {
    subscriptions.Clear();
    ReleaseCars();
}

void InstantiateAllCarsManager::InstantiateAllCars(const ActiveRaceVariablesHolder_SO& race, const TrackConstants& track) {
    const ReferenceManager_RacingSystem& registry = *ReferenceManager_RacingSystem::Instance();
    int opponents = 0;
    for (const Ref<AICarHolder>& item : race.CarList) {
        const bool isPlayer = item->CarPlayerType == CarPlayerType::PLAYER;
        // Ghosts count as opponents too, and the number is taken before the check below, so a
        // skipped ghost still uses one up. With a player, an unplayable ghost and an AI car in the
        // list, the AI car gets index 1 and the second holder. The holder list must therefore
        // cover all entries except the player.
        const int aiIndex = isPlayer ? 0 : opponents++;
        if (item->CarPlayerType == CarPlayerType::GHOST && !GeneralRaceTelemetry::IsPlayable(item->GhostData)) {
            LogWarning(Format("The run of the ghost in slot {0} cannot be played: the race goes without it", item->SpawnIndex));
            continue;
        }
        const Arrival arrival{
            item, isPlayer ? registry.playerActiveCarDravikValuesHolder : registry.aiActiveCarDravikValuesHolderList[aiIndex],
            aiIndex, race.CarList.Count()};
        // The callback copies arrival, since the car may finish loading after this pass of the
        // loop is over.
        instantiateCarHelperList.push_back(New<CarInstantiateHelper>(
            item->carDatabase, race.PlayedRace->RaceType(), item->CarPlayerType, &*track.spawnPositions[item->SpawnIndex],
            Handler<Ref<SceneObject>>(), [arrival](Ref<SceneObject> car) { arrival.Prepare(*car); }));
    }
}

void InstantiateAllCarsManager::Arrival::Prepare(SceneObject& car) const {
    const auto proxy = car.Get<CarComponentController>()->GetCarComponent<DravikProxyControllerBase>();
    proxy->SpawnIndex = item->SpawnIndex;
    proxy->activeCarDravikVariablesHolderSo = variables;
    if (item->CarPlayerType == CarPlayerType::GHOST) {
        // The run is moved out, which leaves the list's item with empty ghost data.
        proxy.As<GhostDravikProxyController>()->GhostData = std::exchange(item->GhostData, {});
    } else if (item->CarPlayerType == CarPlayerType::AI) {
        AIDravikProxyController& rival = *proxy.As<AIDravikProxyController>();
        rival.aiIndex = aiIndex;
        rival.aiCount = aiCount;
        AIDriver::Seat(car, item->driver);
    }
}

void InstantiateAllCarsManager::OnCarSpawned(Ref<Transform> car) {
    // A car that announces itself again is not inserted twice and cannot trigger the message anew.
    // Skipped ghosts have no helper, so they hold nothing back.
    if (spawnedCars.insert(car).second && spawnedCars.size() == instantiateCarHelperList.size())
        CoroutineHelper::StartCoroutine(TellAllAreSpawned());
}

// A frame later, by when every car has announced itself.
Routine InstantiateAllCarsManager::TellAllAreSpawned() {
    co_await NextFrame();
    CarHub::AllCarsInRaceAreSpawned();
}

void InstantiateAllCarsManager::ReleaseCars() {
    if (instantiateCarHelperList.empty()) return;
    // The list is emptied before the first release, so a nested or repeated call returns at the
    // check above and the destroyed event is sent once.
    for (const Ref<CarInstantiateHelper>& car : std::exchange(instantiateCarHelperList, {})) car->ReleaseInstance();
    spawnedCars.clear();
    CarHub::AllCarsInRaceDestroyed();
}
