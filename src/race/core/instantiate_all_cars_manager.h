#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class AICarHolder;
class ActiveRaceVariablesHolder_SO;
class CarInstantiateHelper;
class TrackConstants;

// Puts the cars of the race's list on the grid, tells when all of them are ready, and takes them away again.
class InstantiateAllCarsManager : public Component {
public:
    void OnEnableInit();
    void OnDisableInit();
    void OnDestroy() { ReleaseCars(); }

    void InstantiateAllCars(const ActiveRaceVariablesHolder_SO& race, const TrackConstants& track);

private:
    static void PrepareCar(SceneObject& car, AICarHolder& item, int aiIndex, int aiCount);  // while it is still inactive
    static Routine TellAllAreSpawned();
    void OnCarSpawned(Ref<Transform> car);
    void ReleaseCars();

    List<Ref<CarInstantiateHelper>> instantiateCarHelperList;
    std::set<Ref<Transform>> spawnedCars;
    Subscriptions subscriptions;
};
