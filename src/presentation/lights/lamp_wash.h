#pragma once

#include "vehicle_bridge/parts/car_component.h"

class CarLightController;
class Light;

// What a car's headlights and its siren throw on the cars around it, at night and in tunnels. The road has their light painted
// on it, so these lamps cost only the pixels of cars.
class LampWash : public RaceCarComponent {
public:
    Ref<CarLightController> lights;
    Ref<Light> headlights;
    float headlightIntensity = 1.3f;
    float sirenIntensity = 4.5f, sirenShareByDay = 0.25f;

    void DelayInit() override;
    void LateUpdate();

private:
    void ShineSiren(float darkness);

    Ref<Light> siren;  // the other lamp below it; none without a light bar
};
