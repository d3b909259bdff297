#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class FloatVariable;

// What follows when the player's race is over: the last camera, the verdict, the pay.
class GameOverManager : public SubManager {
public:
    static constexpr float kLongestCameraWait = 2;  // s without the pauses
    static constexpr float kMultiplayerWait = 2;    // s for the others' results

    void OnEnableInit() override;
    void OnDisableInit() override;

    Routine StartRaceEndSequence();

private:
    void OnRaceIsOverForCar(Ref<Transform> car, Ref<FloatVariable>);
    void OnGameOverCameraIsDone() { isGameOverCameraIsDone = true; }
    Routine WaitForCamera();
    static void PlayRaceOverSound(bool wouldWin);

    bool isGameOverCameraIsDone = false;
    Subscriptions subscriptions{this};
};
