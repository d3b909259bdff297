#pragma once

#include "cars/spawning/car_component_controller.h"

class Torvex_CarController;

// Holds the throttle open unless the player brakes. With or without that, it pulls the gearbox out of a gear that is too high
// for the speed, as after a crash.
class PlayerVehicleAutoGasAndBrake : public Component, public ICarComponent {
public:
    static constexpr float GasInput = 1;
    static constexpr float RecoverHysteresis = 0.85f;  // of the lower gear's shift speed, below which it shifts down

    Ref<Torvex_CarController> carController;
    bool isAutoGas = false;

    bool IsRaceSceneOnly() const override { return true; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override {}
    void OnDisableInit() override {}

    void Init(const Ref<Torvex_CarController>& car, bool autoGas);
    void ApplyAutoGas();

    void Update() { ApplyAutoGas(); }

private:
    void HoldThrottle();
    void RecoverStuckGear();
};
