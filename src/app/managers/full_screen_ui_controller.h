#pragma once

#include "app/managers/covering_views.h"
#include "foundation/events/subscriptions.h"

class Camera;

// Takes the world out of the main camera's picture while a screen covers all of it.
class FullScreenUIController : public CoveringViewsController {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnSettingsChanged(int quality);
    void OnSceneReadyToPlay();
    void Disable3DWorld() override;
    void Enable3DWorld() override;

    Ref<Camera> lastCamera;  // that shows only the interface now
    uint32_t originalLayerMask = 0;
    bool originalRenderPostProcessing = true;  // of the main camera, while it shows the world
    Subscriptions subscriptions{this};
};
