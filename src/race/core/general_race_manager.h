#pragma once

#include "engine/assets/asset.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "foundation/types/races.h"

class ActiveRaceVariablesHolder_SO;
class RaceManager_Base;
class ReferenceManager_RacingSystem;

// The race scene's one loop: it wakes, steps and stops all managers of a race in a fixed order. The cars' simulation, their
// drivers and the traffic run by their own hooks.
class GeneralRaceManager : public Component {
public:
    Ref<ActiveRaceVariablesHolder_SO> activeRaceVariablesHolderSO;
    Ref<ReferenceManager_RacingSystem> referenceManagerRacingSystem;

    Ref<RaceManager_Base> activeRaceManager;
    RaceType selectedRaceType = RaceType::STREET;

    void Awake();
    void OnEnable();
    void Update();
    void FixedUpdate();
    void LateUpdate();
    void OnDisable();
    void OnDestroy();

    void CustomOnDisable();  // when the next scene begins to load
    void LateFixedUpdate();
    void LateUpdateInit();  // cameras and sound, once all cars stand where this frame shows them

private:
    void PreloadPlayerDriver();
    void SelectRaceManager();
    void OnAdditiveScenesLoaded();
    Routine StartWhenDriverIsLoaded();
    void StartRace();

    Ref<AssetLoad> driverPreload;
    bool managersAreEnabled = false;
    Subscriptions subscriptions{this};
};

// Runs the late steps of the loop, after every other component.
class GeneralRaceManager_LateUpdate : public Component {
public:
    Ref<GeneralRaceManager> generalRaceManager;

    void FixedUpdate();
    void LateUpdate();
};

class RaceSceneWarmUpManager : public SubManager {};
