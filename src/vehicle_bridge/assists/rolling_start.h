#pragma once

#include "cars/spawning/car_component_controller.h"
#include "foundation/events/subscriptions.h"

class RigidBody;
class Torvex_CarController;

// Races begin on the move. This drives the player's car straight ahead at the start speed until the race starts, and then hands
// it to him. Behind the loading screen the car waits on the grid, so a race begins at the same place on every machine.
class Torvex_StartRollingAssist : public Component, public ICarComponent {
public:
    Ref<Torvex_CarController> carController;  // found above it, as the body
    Ref<RigidBody> rb;

    float startSpeedKmh = 80;
    bool lockInputUntilControl = true;
    bool projectForwardOnGroundPlane = true;  // the heading is level

    // Either the car is pushed up to speed ...
    float accelerationDuration = 2;  // s from a standstill
    bool useThrottleDuringAssist = true;
    float assistThrottleInput = 1;
    bool useVelocityAssist = true;
    bool stopVelocityAssistAtTargetSpeed = true;  // otherwise a faster car is slowed down

    // ... or it has it at once, and the throttle holds it.
    bool initialVelocityOnly = false;
    bool matchWheelsAndGear = true;
    float holdSpeedGain = 0.08f;         // throttle for each km/h that is missing
    float holdSpeedIntegralGain = 0.1f;  // and for each km/h·s

    float TargetSpeedMs() const { return startSpeedKmh / 3.6f; }
    void ResetAssistState();
    void SetInputLocked(bool locked);

    bool IsRaceSceneOnly() const override { return true; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    void FixedUpdate();

private:
    enum class Stage { Idle, OnGrid, Rolling, Released };

    void OnSceneReadyToPlay();
    void OnRaceStarted();
    Vector3 GetFlatForward() const;
    void WaitOnGrid();
    void PushUpToSpeed();
    void SetAndHoldSpeed();
    void SetForwardSpeed(float metresPerSecond);
    void Drive(float throttle);  // straight ahead

    Stage stage = Stage::Idle;
    Vector3 gridPosition, startForward;
    bool initialVelocityApplied = false;
    float holdThrottleBias = 0;
    Subscriptions subscriptions{this};
};
