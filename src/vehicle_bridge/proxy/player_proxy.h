#pragma once

#include "vehicle_bridge/proxy/proxy_controller.h"

class CarControlSettings;
class PlayerVehicleAutoGasAndBrake;

// The proxy of the car that the player drives. It also publishes steering, acceleration and nitro, passes his light switches
// on, and holds the throttle for him where he has chosen that.
class PlayerDravikProxyController : public MovingDravikProxyControllerBase {
public:
    bool isPlayer() const override { return true; }
    bool AutomaticGear() const override;
    bool AutoGas() const override;

    using DravikProxyControllerBase::Init;
    void Init(const Ref<GearAndRatiosHolder>& gears, const Ref<BoolVariable>& automaticGear, RaceType type,
              const Ref<CarControlTypeVariable>& controlType) override;
    void FixedUpdateBeforeRaceStarted() override { ApplyAutoGas(); }
    void FixedUpdateAfterRaceStarted() { ApplyAutoGas(); }

    void DisableDravikCarController(bool disabled);  // for a car that only stands and is looked at

    void OnSpawn();
    void Start() override { OnSpawn(); }

private:
    void AddListeners() override;
    void UpdateSetRRCValuesToHolderValues() override;
    void FixedUpdateSetRRCValuesToHolderValues() override;
    void SetPlayerVehicleAutoGasAndBrake() override;
    void RaceEndPhysicValues() override;

    void ApplyAutoGas();
    void SetAcceleration(float deltaTime);
    void OnUseNitro(bool inUse);
    void OnCarControlSettingsChanged(Ref<CarControlSettings> settings);
    void OnLeftSignalPressed() { TurnSignalPressed(TurnSignalButton::Left); }
    void OnRightSignalPressed() { TurnSignalPressed(TurnSignalButton::Right); }
    void OnHazardPressed() { TurnSignalPressed(TurnSignalButton::Hazard); }
    void OnHighBeamPressed() { HighBeamPressed(); }

    Ref<PlayerVehicleAutoGasAndBrake> playerVehicleAutoGasAndBrake;
    float speedOnPreviousFrame = 0;  // km/h, in the step before
    bool wasUsingNitro = false;
};
