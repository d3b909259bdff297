#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class Camera;

// The main camera rests while the game does not run in front.
class GamePauseCameraDisableManager : public SubManager {
public:
    Ref<Camera> lastCamera;  // that rests
    void OnEnable();
    void OnDisable();

private:
    void OnApplicationPause(bool paused);
    Routine Rest();

    bool isLoading = false;
    RunningRoutine resting;
    Subscriptions subscriptions{this};
};
