#pragma once

#include "vehicle_bridge/parts/car_component.h"

class DravikProxyControllerBase;

// Under the foot brake a race car's tyres never slip enough for the simulation's skid marks. Braking hard from speed leaves faint
// ones all the same.
class BrakeMarks : public RaceCarComponent {
public:
    float fromBrake = 0.8f;                 // of the whole pedal
    float fromSpeed = 40, fullSpeed = 140;  // km/h
    float intensity = 0.07f;                // as that much slip would leave
    float fadeInTime = 0.3f;                // s

    void DelayInit() override;
    void FixedUpdate();

private:
    Ref<DravikProxyControllerBase> driver;
    float brakedFor = 0;         // s
    std::vector<int> lastMarks;  // of each wheel; -1: none
};
