#pragma once

#include "engine/objects/scene_object.h"
#include "vehicle_bridge/extras/car_light_states.h"

class TrafficCar;

// The driver's hand on the stalk: hazard lights on a wreck and in a queue, and an indicator on the way back into the lane.
// It stands between the car and its glows, which ask the nearest one above them.
class TrafficCarIndicators : public Component, public ICarLightSignalState {
public:
    float queueShare = 0.25f;   // of its cruising speed, below which it warns those behind of what holds it up
    float inLaneWithin = 0.5f;  // m from the lane's middle

    TurnSignal Signal() const override { return signal; }

    void Awake();
    void OnEnable();
    void Update();

private:
    TurnSignal TowardsLane() const;
    bool IsQueuing() const;

    Ref<TrafficCar> car;
    TurnSignal signal = TurnSignal::Off;
    bool isRejoining = false;  // it was a wreck, and has not reached its lane since
};
