#include "app/managers/only_ui_view_controller.h"

#include "engine/render/camera.h"
#include "foundation/events/managers.h"

namespace Managers = Quenbrel::Managers::EventManager;
using Controller = OnlyUIViewController;

DESCRIBE(OnlyUIViewController) {}

void Controller::InitAwake() {
    CoveringViewsController::InitAwake();
    cameraLayers.Clear();
}

void Controller::OnEnableInit() {
    Managers::OnOnlyUIViewEnabled += Bind<&Controller::OnViewEnabled>(this);
    Scenes::OnActiveChanged += Bind<&Controller::OnActiveSceneChanged>(this);
}
void Controller::OnDisableInit() {
    Managers::OnOnlyUIViewEnabled -= Bind<&Controller::OnViewEnabled>(this);
    Scenes::OnActiveChanged -= Bind<&Controller::OnActiveSceneChanged>(this);
}

void Controller::OnActiveSceneChanged(const Ref<Scene>& old, const Ref<Scene>&) {
    if (viewCount > 0 && !(old && old->IsLoaded())) ReduceAtEndOfFrame();
}

void Controller::Disable3DWorld() {
    const Ref<Camera> main = Camera::Main();
    for (Camera* camera : Camera::All()) {
        if (camera == main.Get()) continue;
        if (!cameraLayers.Find(camera)) cameraLayers[camera] = camera->cullingMask;  // what it saw at first counts
        camera->cullingMask = uIOnlyLayer;
    }
}

void Controller::Enable3DWorld() {
    for (const auto& [camera, layers] : cameraLayers)
        if (camera) camera->cullingMask = layers;
    cameraLayers.Clear();
}
