#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/hooks.h"
#include "vehicle_bridge/parts/car_component.h"

class RigidBody;

// Decides when a car must be put back on the road: it drives the wrong way, or lies on its side or roof. Of the player's car
// it also tells when it has crashed.
class ResetCar : public RaceCarComponent, public IUpdateInit {
public:
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void SetActiveCarDravikVariables(const Ref<ActiveCarDravikVariablesHolder_SO>& holder) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    static constexpr float kResetWindow = 2;   // s after a reset, and after the start, without another for the wrong way
    static constexpr float kCrashSpacing = 3;  // s

    void OnRaceStarted();
    void OnRaceEnd() { isRaceEnd = true; }
    void CheckCarResetValues();
    void CheckCarIsUpsideDown(float deltaTime);
    void CheckCarCrash(float deltaTime);
    void CountDownResetWindow(float deltaTime);
    void Reset();

    Ref<Transform> rootTransform;
    Ref<RigidBody> rigidBody;
    bool isPlayer = false;
    bool isRaceStarted = false, isRaceEnd = false;

    bool isResetCheckTimerFinished = true;
    float resetCheckTimer = kResetWindow;  // s left
    float resetTime = 0;                   // s on its side, all spells together
    float previousSpeed = 0;               // km/h
    float crashEventTime = kCrashSpacing;  // s since the last crash
    Subscriptions subscriptions{this}, untilStart{this};
};
