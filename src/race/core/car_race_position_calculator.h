#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class ActiveCarDravikVariablesHolder_SO;
class BoolVariable;
class FloatVariable;
class IDravikProxy;
class IntVariable;

// Who is in which place: during the race by the checkpoints reached, at its end by the finish times. It does nothing in a race
// without opponents.
class CarRacePositionCalculator : public MonoInit_Base {
public:
    struct CarPosition : Object {
        Ref<Transform> carTransform;
        bool isAI = false;  // neither the player nor a ghost
        bool hasRetired = false;
        int carLastCheckPointIndex = 0;
        int checkPointJoinIndex = 0;  // who passed it earlier has the smaller one
        Ref<ActiveCarDravikVariablesHolder_SO> activeCarVariables;
        // Of those variables
        Ref<FloatVariable> finishTime, calculatedFinishTime;
        Ref<BoolVariable> isRaceOverForCar;
        Ref<IntVariable> MyPosition;  // 1 leads
    };

    Ref<IntVariable> myPosition;  // the player's; left empty, that of his car's variables

    const List<Ref<CarPosition>>& Positions() const { return positions; }  // of those who still race, the leader first
    const List<Ref<CarPosition>>& AllPositions() const { return allPositions; }
    int PlayerPosition() const;
    void Retire(const Ref<Transform>& car);  // its race ends short of the finish: it is last, whatever its time

    // When a car that has come as far as that checkpoint would finish, judged by the time of one that has.
    static float CalculateFinishTime(float finishedTime, int checkPointIndex, int checkPointCount);

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnProxyCarSpawned(Ref<IDravikProxy> car);
    void OnCheckPointPassed(Ref<Transform> car, int index);
    void OnCheckPointFoundByRaycast(Ref<Transform> car, int index);
    void OnRaceIsOverForCar(Ref<Transform> car, Ref<FloatVariable>);
    void OnFinalizeObjectiveStates();
    void CalculatePositions();
    void EstimateFinishTimes();
    Ref<CarPosition> FindRacing(const Ref<Transform>& car) const;

    List<Ref<CarPosition>> positions, allPositions;
    Ref<BoolVariable> isRaceEnded;
    int counter = 0;  // of checkpoints passed by anybody
    int raceFinishedCount = 0;
    bool skipInit = false;
    Subscriptions subscriptions{this};
};
