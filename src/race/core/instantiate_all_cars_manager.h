#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class AICarHolder;
class ActiveCarDravikVariablesHolder_SO;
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

    // What a car is told when it has loaded, while it is still inactive.
    struct Arrival {
        Ref<AICarHolder> item;
        Ref<ActiveCarDravikVariablesHolder_SO> variables;
        int aiIndex = 0;  // among the opponents
        int aiCount = 0;  // all cars of the race

        void Prepare(SceneObject& car) const;
    };

private:
    static Routine TellAllAreSpawned();
    void OnCarSpawned(Ref<Transform> car);
    void ReleaseCars();

    List<Ref<CarInstantiateHelper>> instantiateCarHelperList;
    std::set<Ref<Transform>> spawnedCars;
    Subscriptions subscriptions{this};
};
