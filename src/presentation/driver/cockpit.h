// What only the player sees of his car, and only from its seat.
#pragma once

#include "foundation/events/subscriptions.h"
#include "vehicle_bridge/parts/car_component.h"

class CarReferenceHolderOnCarPrefab;
class DravikProxyControllerBase;
class WorldText;

// Puts the instruments into the car's cockpit. That sleeps outside the cockpit view, and they with it.
class CockpitFitter : public RaceCarComponent {
public:
    Ref<SceneObject> fittings;  // a template, built around the driver's eye

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void PaintStrips();  // in the body's colour

    Ref<CarReferenceHolderOnCarPrefab> car;
    Subscriptions subscriptions{this};
};

// The figures between the dials and on the screen. The needles are the simulation's own dashboard.
class CockpitDisplay : public Component {
public:
    Ref<WorldText> gear, speed;
    Ref<Transform> nitro;  // a bar, as long as the tank is full
    Color gearColor = Color::White(), shiftColor = Color::White();
    float shiftShare = 0.93f;  // of the engine's highest speed, from which the gear has the second colour

    void Start();
    void LateUpdate();

private:
    Ref<DravikProxyControllerBase> car;
};

// Writes a dial's numbers around it, clockwise.
class DialNumbers : public Component {
public:
    int last = 8, step = 1;
    float sweep = 270;                   // degrees from 0 to the last
    float radius = 0.04f, size = 0.01f;  // m
    float glow = 1;

    void Awake();
};
