#pragma once

#include "foundation/save/variables.h"
#include "foundation/types/cars.h"

// What everybody may know of one racing car. Its proxy writes the simulation's state in every physics step, the race writes
// its results; readers poll: holder->speed->Value. A variable that the content does not name is the holder's own.
class ActiveCarDravikVariablesHolder_SO : public DataAsset {
public:
    static constexpr float SteerInputForDriftTreshold = 0.2f;

    CarPlayerType carPlayerType = CarPlayerType::PLAYER;
    float raceTopSpeedKmh = 0;  // since the last reset

    // The simulation
    Ref<FloatVariable> speed = New<FloatVariable>();         // km/h, negative backwards
    Ref<FloatVariable> fakeSpeed = New<FloatVariable>();     // the same
    Ref<FloatVariable> acceleration = New<FloatVariable>();  // km/h per second; of the player only
    Ref<IntVariable> gear = New<IntVariable>();              // from 1
    Ref<FloatVariable> rpm = New<FloatVariable>();
    Ref<FloatVariable> minEngineRPM = New<FloatVariable>();
    Ref<FloatVariable> finalRatio = New<FloatVariable>();
    Ref<FloatVariable> steerInput = New<FloatVariable>();     // -1 to 1; of the player only
    Ref<FloatVariable> throttleInput = New<FloatVariable>();  // 0 to 1, as the next three
    Ref<FloatVariable> brakeInput = New<FloatVariable>();
    Ref<FloatVariable> nitroValue = New<FloatVariable>();  // how much of it is used now
    Ref<FloatVariable> nitroFillAmount = New<FloatVariable>();

    // The race
    Ref<IntVariable> position = New<IntVariable>();
    Ref<FloatVariable> raceFinishTime = New<FloatVariable>();            // s
    Ref<FloatVariable> calculatedRaceFinishTime = New<FloatVariable>();  // s, also foreseen for cars that are still out
    Ref<BoolVariable> isRaceOverForThisCar = New<BoolVariable>();
    Ref<BoolVariable> isGoingWrongWay = New<BoolVariable>();
    Ref<BoolVariable> isCarResetting = New<BoolVariable>();
    Ref<BoolVariable> isInBrakeZone = New<BoolVariable>();
    Ref<BoolVariable> isDrafting = New<BoolVariable>();

    // Street races have no drifts, jumps or damage: these stay 0, unless a replayed run brings a score.
    Ref<BoolVariable> isDrifting = New<BoolVariable>();
    Ref<BoolVariable> isInDriftZone = New<BoolVariable>();
    Ref<BoolVariable> isWheelsOnGround = New<BoolVariable>();
    Ref<FloatVariable> driftAngle = New<FloatVariable>();
    Ref<FloatVariable> signedDriftAngle = New<FloatVariable>();
    Ref<FloatVariable> angularVelocityY = New<FloatVariable>();
    Ref<FloatVariable> maxEngineTorque = New<FloatVariable>();
    Ref<FloatVariable> baseDriftScore = New<FloatVariable>();
    Ref<FloatVariable> finalDriftScore = New<FloatVariable>();
    Ref<FloatVariable> currentExactEarnedDriftScoreVariable = New<FloatVariable>();
    Ref<FloatVariable> driftScoreMultiplier = New<FloatVariable>();
    Ref<FloatVariable> driftScoreMultiplierTimer = New<FloatVariable>();
    Ref<FloatVariable> totalDriftLength = New<FloatVariable>();
    Ref<FloatVariable> currentDriftLength = New<FloatVariable>();
    Ref<FloatVariable> airTimeMeters = New<FloatVariable>();
    Ref<FloatVariable> carTotalDamage = New<FloatVariable>();

    void TrackRaceTopSpeed(float speedKmh);  // nothing once the car's race is over
    void ResetRaceTopSpeed() { raceTopSpeedKmh = 0; }

    // A holder with the same values that shares no variable with this one. It and its variables are added to `created`.
    Ref<ActiveCarDravikVariablesHolder_SO> CreateRuntimeCopy(List<Ref<Object>>& created) const;
};
