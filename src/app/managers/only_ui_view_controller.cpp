#include "app/managers/only_ui_view_controller.h"

#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "foundation/events/managers.h"

namespace Managers = Quenbrel::Managers::EventManager;
using Controller = OnlyUIViewController;

DESCRIBE(OnlyUIViewController) {}

void Controller::InitAwake() {
    viewCount = 0;
    cameraLayers.Clear();
    uIOnlyLayer = LayerMask({"UI"});
}

void Controller::OnEnableInit() {
    Managers::OnOnlyUIViewEnabled += Bind<&Controller::OnOnlyUIViewEnabled>(this);
    Scenes::OnActiveChanged += Bind<&Controller::OnActiveSceneChanged>(this);
}
void Controller::OnDisableInit() {
    Managers::OnOnlyUIViewEnabled -= Bind<&Controller::OnOnlyUIViewEnabled>(this);
    Scenes::OnActiveChanged -= Bind<&Controller::OnActiveSceneChanged>(this);
}

void Controller::OnOnlyUIViewEnabled(bool enabled) {
    if (enabled) {
        if (++viewCount == 1) ReduceAtEndOfFrame();
    } else if (--viewCount == 0) {
        pendingReduction.Stop();
        RevertCameraLayers();
    }
}

void Controller::OnActiveSceneChanged(const Ref<Scene>& old, const Ref<Scene>&) {
    if (viewCount > 0 && !(old && old->IsLoaded())) ReduceAtEndOfFrame();
}

void Controller::ReduceAtEndOfFrame() {
    pendingReduction.Stop();
    pendingReduction = StartRoutine(Reduce());
}

Routine Controller::Reduce() {
    co_await EndOfFrame();
    Disable3DWorld();
}

void Controller::Disable3DWorld() {
    const Ref<Camera> main = Camera::Main();
    for (Camera* camera : Camera::All())
        if (camera != main.Get()) SetCameraLayerAndSave(*camera);
}

void Controller::SetCameraLayerAndSave(Camera& camera) {
    if (!cameraLayers.Find(&camera)) cameraLayers[&camera] = camera.cullingMask;  // reduced already: what it saw at first counts
    camera.cullingMask = uIOnlyLayer;
}

void Controller::RevertCameraLayers() {
    for (const auto& [camera, layers] : cameraLayers)
        if (camera) camera->cullingMask = layers;
    cameraLayers.Clear();
}
