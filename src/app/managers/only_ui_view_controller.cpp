#include "app/managers/only_ui_view_controller.h"

#include "engine/render/camera.h"
#include "foundation/events/managers.h"

namespace Managers = Quenbrel::Managers::EventManager;

DESCRIBE(OnlyUIViewController) {}

void OnlyUIViewController::InitAwake() {
    CoveringViewsController::InitAwake();
    cameraLayers.Clear();
}

void OnlyUIViewController::OnEnableInit() {
    subscriptions.Add(Managers::OnOnlyUIViewEnabled, Bind<&OnlyUIViewController::OnViewEnabled>(this));
    subscriptions.Add(Scenes::OnActiveChanged, Bind<&OnlyUIViewController::OnActiveSceneChanged>(this));
}
void OnlyUIViewController::OnDisableInit() { subscriptions.Clear(); }

void OnlyUIViewController::OnActiveSceneChanged(const Ref<Scene>& old, const Ref<Scene>&) {
    if (viewCount > 0 && !(old && old->IsLoaded())) ReduceAtEndOfFrame();
}

void OnlyUIViewController::Disable3DWorld() {
    const Ref<Camera> main = Camera::Main();
    for (Camera* camera : Camera::All()) {
        if (camera == main.Get()) continue;
        if (!cameraLayers.Find(camera)) cameraLayers[camera] = camera->cullingMask;  // what it saw at first counts
        camera->cullingMask = uIOnlyLayer;
    }
}

void OnlyUIViewController::Enable3DWorld() {
    for (const auto& [camera, layers] : cameraLayers)
        if (camera) camera->cullingMask = layers;
    cameraLayers.Clear();
}
