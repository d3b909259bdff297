/*
 * Splits the running of a race into fixed entry points and replaceable stage hooks. The four
 * update calls are not virtual: each works out the stage and then calls the protected hook for it,
 * if there is one, so a derived class changes what happens in a stage and not how the stage is
 * chosen. The start-up calls and some event handlers are virtual too, and an override that leaves
 * out the base call loses the subscriptions or the joining done there.
 */
#pragma once

#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/hooks.h"

class ActiveCarDravikVariablesHolder_SO;
class ActiveRaceVariablesHolder_SO;
class CamRigManager;
class CarControlSettings;
class DravikProxyControllerBase;
class GearAndRatiosHolder;
class IDravikProxy;
class InstantiateAllCarsManager;
class PlayerDravikProxyController;
class ReferenceManager_RacingSystem;
class TrackConstants;

// Takes each car that appears into the race, keeps the flags that tell how far the race is, and runs the stage that they choose
// on all cars.
class RaceManager_Base : public Component {
public:
    Ref<GearAndRatiosHolder> gearAndRatiosHolder;

    // Also in dravikProxyControllerList; held apart because FixedUpdateAfterRaceStarted runs on
    // this one alone.
    Ref<PlayerDravikProxyController> playerProxyDravikProxyController;
    List<Ref<DravikProxyControllerBase>> dravikProxyControllerList;  // as they arrived
    // Tells OnLatePoliceCarSpawned whether it must collect a car's parts itself.
    bool allCarsSpawned = false;

    virtual void AwakeInit();
    virtual void StartInit(Ref<TrackConstants> track);  // spawns the cars
    virtual void OnEnableInit();
    virtual void OnDisableInit();

    void OnUpdateInit();
    void OnLateUpdateInit();
    void OnFixedUpdateInit();
    void OnLateFixedUpdateInit();

protected:
    // An override must call this one or raise isRaceStarted itself, as CurrentStage would
    // otherwise not reach Racing.
    virtual void OnRaceStarted();
    virtual void UpdateAfterRaceStarted();
    virtual void UpdateBeforeRaceStarted();
    virtual void LateUpdateAfterRaceStarted() {}
    virtual void LateUpdateBeforeRaceStarted() {}
    virtual void FixedUpdateBeforeRaceStarted();
    virtual void FixedUpdateAfterRaceStarted();
    virtual void FixedUpdateAfterRaceEnd();
    virtual void LateFixedUpdateBeforeRaceStarted();
    virtual void LateFixedUpdateAfterRaceStarted();
    virtual void LateFixedUpdateAfterRaceEnd();
    virtual void SetRaceVariables();
    virtual void OnPlayerCarSpawned(Ref<IDravikProxy> car);
    virtual void SetReferencesOnCar(DravikProxyControllerBase& proxy, const Ref<ActiveCarDravikVariablesHolder_SO>& variables);
    // Called after SetRaceVariables and before the cars are spawned.
    virtual void StartInitComponents() {}

private:
    enum class Stage { BeforeStart, Racing, AfterEnd, GameOver };
    Stage CurrentStage() const;
    void ForEachProxy(void (DravikProxyControllerBase::*hook)());

    void SetupAIProxy(Ref<IDravikProxy> car);
    void OnLatePoliceCarSpawned(Ref<IDravikProxy> car);
    void OnReplayedCarSpawned(Ref<IDravikProxy> car);  // a ghost, or another player's car
    void Join(const Ref<DravikProxyControllerBase>& proxy);
    void SetCarStatsFromDatabase(DravikProxyControllerBase& proxy, float levelDifference);
    void OnAllCarsInRaceAreSpawned();
    void OnAllCarsInRaceDestroyed();
    void CollectCarComponents(DravikProxyControllerBase& proxy);
    void OnCarControlSettingsChanged(Ref<CarControlSettings>);
    void OnRaceEnd();
    void OnStartGameOverUISequence();
    void ClearCarVariables();

    Ref<ReferenceManager_RacingSystem> referenceManager;
    Ref<ActiveRaceVariablesHolder_SO> raceVariablesHolder;
    Ref<InstantiateAllCarsManager> instantiateAllCarsManager;
    List<Ref<IUpdateInit>> updateInitsCarComponents;  // empty until all cars are there
    List<Ref<IFixedUpdateInit>> fixedUpdateInitsCarComponents;
    // OnDisableInit clears those made in AwakeInit along with those made in OnEnableInit.
    Subscriptions subscriptions{this};
};

// Adds no behaviour, but gives street races a type of their own to describe.
class StreetRaceManager : public RaceManager_Base {};
