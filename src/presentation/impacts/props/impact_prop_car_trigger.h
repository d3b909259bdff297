#pragma once

#include "cars/spawning/car_component_controller.h"

class RigidBody;

// Marks a car that wakes the props around it and can knock them over, and limits what that costs it.
class ImpactPropCarTrigger : public Component, public ICarComponent {
public:
    bool IsPlayer = false;
    Ref<RigidBody> Body;

    bool IsRaceSceneOnly() const override { return true; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    Vector3 Position() const { return Car().Position(); }
    Vector3 Forward() const { return Car().Forward(); }
    float ConsumePenaltyBudget(float wantKmh);  // what is granted; the budget holds one second's worth

private:
    const Transform& Car() const { return carTransform ? *carTransform : *transform; }

    Ref<Transform> carTransform;
    float penaltyBudgetKmh = 0;
    double lastBudgetTime = 0;
};
