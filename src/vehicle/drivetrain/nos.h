#pragma once

#include "vehicle/core/component.h"

// A boost for the engine that lasts a few seconds and comes back by itself.
class Torvex_Nos : public Torvex_Component {
public:
    bool nosInUse = false;
    float torqueMultiplier = 2.5f;
    float amount = 1;          // what is left, 0 to 1
    float durationTime = 3;    // seconds when it is full
    float timer = 3;           // seconds left
    float regenerateTime = 2;  // seconds after use until it begins to fill
    float regenerateTimer = 1;
    float regenerateRate = 1;

    void Reload() override;
    void Update();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    bool _nosEmptyFired = false;
};
