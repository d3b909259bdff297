#pragma once

#include "vehicle_bridge/parts/car_component.h"

// What a car's lights are told to show.
class CarLightController : public CarComponent {
public:
    bool sirenOn = false;
    float captureZoneRadius = 0;      // m around a police car in which it arrests
    bool captureZoneVisible = false;  // while the siren is on

    void SetSiren(bool on) { sirenOn = on; }
    void SetCaptureZone(float radius, bool visible);
};
