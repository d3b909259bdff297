#pragma once

#include "engine/objects/scene.h"
#include "foundation/init/mono_init.h"

class Camera;

// The same as FullScreenUIController for all cameras but the main one.
class OnlyUIViewController : public SubManager {
public:
    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    int viewCount = 0;

private:
    void OnOnlyUIViewEnabled(bool enabled);
    void OnActiveSceneChanged(const Ref<Scene>& old, const Ref<Scene>& now);
    void ReduceAtEndOfFrame();
    Routine Reduce();
    void Disable3DWorld();
    void SetCameraLayerAndSave(Camera& camera);
    void RevertCameraLayers();

    RunningRoutine pendingReduction;
    uint32_t uIOnlyLayer = 0;
    OrderedMap<Ref<Camera>, uint32_t> cameraLayers;  // what reduced cameras saw before
};
