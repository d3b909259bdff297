/*
 * Chooses the signal afresh in each Update, first for a wreck, then for the way back to the lane,
 * which hazard lights in a queue override.
 */
#include "traffic/looks/traffic_car_indicators.h"

#include "traffic/car/traffic_car.h"
#include "traffic/car/traffic_sensor.h"

DESCRIBE(TrafficCarIndicators) {
    FIELD(queueShare);
    FIELD(inLaneWithin);
}

void TrafficCarIndicators::Awake() { car = GetInParents<TrafficCar>(); }

void TrafficCarIndicators::OnEnable() {
    signal = TurnSignal::Off;
    isRejoining = false;
}

void TrafficCarIndicators::Update() {
    if (car->IsPhysicallySimulated()) {
        signal = TurnSignal::Hazard;
        isRejoining = true;
        return;
    }
    signal = isRejoining ? TowardsLane() : TurnSignal::Off;
    isRejoining = signal != TurnSignal::Off;
    // Comes after isRejoining is set: hazard lights would else count as a way back into the lane.
    if (IsQueuing()) signal = TurnSignal::Hazard;
}

TurnSignal TrafficCarIndicators::TowardsLane() const {
    Vector3 offset;
    if (!car->TryGetLaneOffset(offset) || offset.Length() < inLaneWithin) return TurnSignal::Off;
    // The signal goes against the offset: one that points to the car's right gives Left.
    return Dot(offset, car->transform->Right()) > 0 ? TurnSignal::Left : TurnSignal::Right;
}

bool TrafficCarIndicators::IsQueuing() const {
    return car->frontSensor && car->frontSensor->PlayerDetected() && car->BrakeTargetSpeed() < queueShare * car->CruiseSpeed();
}
