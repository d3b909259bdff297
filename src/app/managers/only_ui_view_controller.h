#pragma once

#include "app/managers/covering_views.h"
#include "engine/objects/scene.h"
#include "foundation/events/subscriptions.h"

class Camera;

// The same as FullScreenUIController for all cameras but the main one.
class OnlyUIViewController : public CoveringViewsController {
public:
    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnActiveSceneChanged(const Ref<Scene>& old, const Ref<Scene>& now);
    void Disable3DWorld() override;
    void Enable3DWorld() override;

    OrderedMap<Ref<Camera>, uint32_t> cameraLayers;  // what reduced cameras saw before
    Subscriptions subscriptions{this};
};
