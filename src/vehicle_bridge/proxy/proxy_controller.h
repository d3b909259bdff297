// Where the game meets the simulated car. Every racing car carries one proxy: it publishes the simulation's state in the car's
// variables, and answers the race's stages. Nobody else in the game needs to know the simulation.
#pragma once

#include "cars/spawning/car_component_controller.h"
#include "cars/spawning/dravik_proxy.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"

class ActiveCarDravikVariablesHolder_SO;
class BoolVariable;
class CarControlTypeVariable;
class FloatVariable;
class GearAndRatiosHolder;
class Torvex_CarController;
class Torvex_Gearbox;

enum class TurnSignalButton { Left, Right, Hazard };

class DravikProxyControllerBase : public Component, public IDravikProxy, public ICarComponent {
public:
    // Given by whoever spawns the car, before it is activated.
    Ref<ActiveCarDravikVariablesHolder_SO> activeCarDravikVariablesHolderSo;
    int SpawnIndex = 0;  // of its place on the grid

    // Given by the race.
    Ref<GearAndRatiosHolder> gearAndRatiosHolder;
    Ref<BoolVariable> isAutomaticGear;
    Ref<CarControlTypeVariable> carControlTypeVariable;
    RaceType raceType = RaceType::STREET;
    float ExtraApplyForceOnDriftRatio = 0;
    bool IsAfterDriftZoneAccelerationLimiterActive = false;
    int Dravik_PlayerCheckPointDifference = 0;

    // The player's light switches.
    Event<TurnSignalButton> TurnSignalPressed;
    Event<> HighBeamPressed;

    virtual bool isPlayer() const = 0;
    virtual bool AutomaticGear() const = 0;
    virtual bool AutoGas() const = 0;

    // --- as a part of the car ---

    bool IsRaceSceneOnly() const override { return false; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    // --- what the race calls ---

    virtual void Init(const Ref<GearAndRatiosHolder>& gears, const Ref<BoolVariable>& automaticGear, RaceType type,
                      const Ref<CarControlTypeVariable>& controlType);  // the car joins it
    void SetCarStats() { UpdateSetRRCValuesToHolderValues(); }          // its stats are in the physics already
    void UpdateInit();                                                  // each frame, before the stage
    virtual void UpdateBeforeRaceStarted() {}
    virtual void UpdateAfterRaceStarted() {}
    virtual void FixedUpdateBeforeRaceStarted() {}
    void FixedUpdateAfterRaceEnd() { RaceEndPhysicValues(); }
    virtual void LateFixedUpdateBeforeRaceStarted() {}
    virtual void LateFixedUpdateAfterRaceStarted() {}
    virtual void LateFixedUpdateAfterRaceEnd() {}

    // --- the simulated car ---

    const Ref<Torvex_CarController>& Dravik_CarControllerReference() const { return carControllerV3; }
    const Ref<Transform>& carTransform() const override { return root; }
    float Dravik_Speed() const override;
    float Dravik_MaxSpeed() const override;
    float Dravik_RigidbodySpeed() const override;
    int Dravik_GroundedWheelCount() const override;
    int Dravik_CurrentGear() const override;
    int Dravik_MaxGearCount() const override;
    bool Dravik_IsInReverseGear() const override;
    float Dravik_FinalRatio() const override;
    void SetDravik_FinalRatio(float) override {}
    float Dravik_EngineRPM() const override { return storedEngineRPM; }
    void SetDravik_EngineRPM(float rpm) override { storedEngineRPM = rpm; }
    float Dravik_GearShiftUpRPM() const override;
    void SetDravik_GearShiftUpRPM(float rpm) override;
    void SetDravik_CamberAngleFrontAxis(float degrees) override;
    void SetDravik_CamberAngleRearAxis(float degrees) override;
    float Dravik_RawSteerInput() const override;
    void Dravik_ApplySteerAssist(float additiveSteerValue) override;

    // 0 or false where the car lacks the part.
    float RealizedBrakeInput() const;  // what the brakes do
    float ThrottleInputNow() const;    // what the driver wants
    float EngineRPMNow() const;
    float Dravik_MaxEngineRPM() const;
    int Dravik_GearboxGear() const;
    bool Dravik_IsShiftingGear() const;
    bool Dravik_IsGearboxInReverse() const;
    bool Dravik_IsManualTransmission() const;
    bool Dravik_IsUsingNOS() const;

    // For a car that a recording moves: it neither falls nor collides.
    void DisablePhysics();
    void SetDravikComponents(bool enabled);
    void EnablePhysicsAgainWithResetLayer();  // it rolls on by itself, and through other cars

    virtual void Start() {}
    void FixedUpdate();

protected:
    virtual void AddListeners() {}  // to `subscriptions`
    virtual void OnRaceStarted();  // only the first start after it was enabled
    virtual void UpdateSetRRCValuesToHolderValues() {}
    virtual void FixedUpdateSetRRCValuesToHolderValues();
    virtual void SetPlayerVehicleAutoGasAndBrake() {}
    virtual void RaceEndPhysicValues() {}

    bool isRaceScene = false;
    Ref<Torvex_CarController> carControllerV3;
    Subscriptions subscriptions{this};

private:
    Torvex_CarController& CarControllerForCustomization();
    void OnDravikGearChanged(int gear);
    void OnBrakeZoneEntered(bool entered, Ref<Transform> car, float speedLimit);
    void OnRaceIsOverForCar(Ref<Transform> car, Ref<FloatVariable> raceTime);

    Ref<Transform> root;
    Ref<Torvex_Gearbox> gearbox;
    float storedEngineRPM = 0;
    Subscriptions untilStart{this};
};

// Of the cars that race by their own power: the player's and the rivals'.
class MovingDravikProxyControllerBase : public DravikProxyControllerBase {};
