#pragma once

#include "engine/routines/routine.h"
#include "foundation/init/mono_init.h"

class Camera;

// Takes the world out of the main camera's picture while a screen covers all of it.
class FullScreenUIController : public SubManager {
public:
    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    int viewCount = 0;  // screens that cover everything

private:
    void OnFullscreenViewEnabled(bool enabled);
    void OnSettingsChanged(int quality);
    void OnSceneReadyToPlay();
    void ReduceAtEndOfFrame();
    Routine Reduce();
    void Disable3DWorld();
    void Enable3DWorld();

    RunningRoutine pendingReduction;
    uint32_t uIOnlyLayer = 0;
    Ref<Camera> lastCamera;  // that shows only the interface now
    uint32_t originalLayerMask = 0;
    bool originalRenderPostProcessing = true;  // of the main camera, while it shows the world
};
