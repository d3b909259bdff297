#pragma once

#include "vehicle_bridge/parts/car_component.h"

// Wheels cannot steer a car that stands with its nose against a wall or a wreck. While the player pushes on and steers, this swings
// it round until it can drive off.
class WallPivot : public RaceCarComponent, public ICarComponentCollisionProxy {
public:
    float belowKmh = 10;
    float withinAngle = 50;  // degrees from straight at the wall
    float turnRate = 90;     // degrees a second, at full lock
    float holdTime = 0.2f;   // s for which a touch counts

    void OnCollisionEnterProxy(const Collision& collision) override { OnCollisionStayProxy(collision); }
    void OnCollisionStayProxy(const Collision& collision) override;

    void FixedUpdate();

private:
    float blockedTimer = 0;  // s left
};
