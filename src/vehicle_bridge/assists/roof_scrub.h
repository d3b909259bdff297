#pragma once

#include "vehicle_bridge/parts/car_component.h"

// Bodywork is slippery, so that cars glance off barriers. On its roof or side a car would slide on for ever, and is only put
// back once it has stopped: this stops it.
class RoofScrub : public RaceCarComponent, public ICarComponentCollisionProxy {
public:
    float fromTilt = 60;      // degrees
    float drag = 3;           // share of the speed that is lost in a second, at first
    float deceleration = 12;  // m/s² besides
    float holdTime = 0.4f;    // s for which a touch of the ground counts: it may bounce

    void OnCollisionEnterProxy(const Collision& collision) override { OnCollisionStayProxy(collision); }
    void OnCollisionStayProxy(const Collision& collision) override;

    void FixedUpdate();

private:
    float scrubTimer = 0;  // s left
};
