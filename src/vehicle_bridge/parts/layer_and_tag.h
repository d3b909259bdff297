#pragma once

#include "vehicle_bridge/parts/car_component.h"

// Marks a car as the player's or as another one: by these tags and layers the triggers of a track tell them apart.
class CarLayerAndTagController : public CarComponent {
public:
    Ref<SceneObject> carTriggerCollider;

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
};
