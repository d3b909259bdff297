#pragma once

#include "cars/spawning/car_component_controller.h"

class CarDatabase_SO;

// Tells a car object which car it is.
class CarDatabaseHolder : public Component, public ICarComponent {
public:
    Ref<CarDatabase_SO> CarDatabaseSO;

    bool IsRaceSceneOnly() const override { return false; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>&, bool) override {}
    void OnEnableInit() override;
    void OnDisableInit() override {}
};
