#pragma once

#include "vehicle/core/component.h"

// Burns fuel with the engine's speed and the throttle.
class Torvex_FuelTank : public Torvex_Component {
public:
    float fuelTankCapacity = 60;   // l; while the game runs: what is left
    float fuelTankFillAmount = 1;  // 0 to 1
    bool stopEngine = true;        // when it is empty
    float fuelTankCapacityDefault = 60;
    float baseLitersPerHour = 1;  // idling
    float maxLitersPerHour = 25;
    float minimalIdleThrottle = 0.05f;
    float currentLitersPerHour = 0;

    void Refill();
    void Refill(float amountOfFuel);  // litres per second, for the present step

    void Start();
    void Update();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    bool _fuelEmptyFired = false;
};
