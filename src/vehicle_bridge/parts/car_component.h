// The usual bases of a car's parts. The car's CarComponentController calls them in the order of their registration: Init once,
// OnEnableInit and OnDisableInit with the car. Overrides call their base first.
#pragma once

#include "cars/spawning/car_component_controller.h"

class ActiveCarDravikVariablesHolder_SO;

class CarComponent : public Component, public ICarComponent {
public:
    Ref<CarComponentController> carComponentController;

    bool IsRaceSceneOnly() const override { return false; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    virtual void DelayInit() {}  // a frame after Init, when all parts of the car are ready
    void OnEnableInit() override {}
    void OnDisableInit() override {}

private:
    Routine DelayedInit();
};

// A part that only racing cars keep.
class RaceCarComponent : public CarComponent {
public:
    Ref<ActiveCarDravikVariablesHolder_SO> activeCarDravikVariablesHolder;  // empty until the race has taken the car in

    bool IsRaceSceneOnly() const override { return true; }
    virtual void SetActiveCarDravikVariables(const Ref<ActiveCarDravikVariablesHolder_SO>& holder);
};
