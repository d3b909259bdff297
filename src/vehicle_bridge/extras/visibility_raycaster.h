#pragma once

#include "vehicle_bridge/parts/car_component.h"
#include "vehicle_bridge/parts/car_references.h"

class Camera;

// Before each camera draws, switches the listed renderers of a car on or off by whether their colliders can be seen from it.
class VisibilityRaycaster : public CarComponent {
public:
    List<VisibilityRaycasterEntry> entries;  // those of the car's references

    void UpdateEntryVisibility(Camera& camera);

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
};
