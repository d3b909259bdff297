#pragma once

#include "engine/objects/scene_object.h"

// Flashes a car's headlights by switching two objects on and off.
class PlayerLightController : public Component {
public:
    Ref<SceneObject> flashLeft, flashRight;                   // either may be missing
    float flashOnDuration = 0.12f, flashOffDuration = 0.08f;  // s
    int flashCount = 2;

    void PlayFlash();  // from the first blink, also during a flash
    void SetFlashVisuals(bool active);

    void Awake() { SetFlashVisuals(false); }

private:
    Routine Flash();

    RunningRoutine flashRoutine;
};
