#pragma once

#include "foundation/events/subscriptions.h"
#include "presentation/car_references.h"
#include "vehicle_bridge/parts/car_component.h"

class Camera;
class SphereCollider;

// Before each camera draws, switches the listed renderers of a car on or off by whether their colliders can be seen from it.
class VisibilityRaycaster : public CarComponent {
public:
    List<VisibilityRaycasterEntry> entries;  // those of the car's references

    void UpdateEntryVisibility(Camera& camera);
    // Whether a ball of the sphere's size meets it on its way from the camera to that point.
    static bool IsSphereColliderTrigger(const Camera& camera, const SphereCollider& sphere, Vector3 center, uint32_t layers);

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    Subscriptions subscriptions{this};
};
