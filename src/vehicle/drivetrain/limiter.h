#pragma once

#include "vehicle/core/component.h"

// Holds the car below a speed in each gear by pushing against it.
class Torvex_Limiter : public Torvex_Component {
public:
    List<float> limitSpeedAtGear;  // km/h; 0 or less: none in that gear
    bool autoSet = false;          // the gearbox's target speeds are the limits
    bool limitingNow = false;
    bool applyDownhillForce = true;
    float downhillForceStrength = 20;  // m/s²

    void Reload() override { limitingNow = false; }
    void FixedUpdate();

protected:
    bool JoinCar(Torvex_CarController& car) override;
};
