#include "app/managers/full_screen_ui_controller.h"

#include "engine/render/camera.h"
#include "foundation/events/common.h"
#include "foundation/events/managers.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_type.h"
#include "foundation/holders/settings_variables_holder.h"

using namespace Quenbrel::Common;
namespace Managers = Quenbrel::Managers::EventManager;
using Controller = FullScreenUIController;

DESCRIBE(FullScreenUIController) {}

namespace {

bool WantsPostProcessing(QualitySettings quality) {
    const auto& variables = GlobalVariablesHolder_SO::Instance();
    const auto& settings = variables->settingsVariablesHolder_SO;
    const Ref<SettingsType_SO>* type = settings->qualitySettingsSODict.Find(quality);
    return type && *type && (*type)->usePostProcessingVolume && settings->sceneVolumes.Find(variables->CurrentSceneBaseNameEnum);
}

}  // namespace

void Controller::OnEnableInit() {
    Managers::OnFullscreenViewEnabled += Bind<&Controller::OnViewEnabled>(this);
    EventManager::OnSettingsChanged += Bind<&Controller::OnSettingsChanged>(this);
    EventManager::OnSceneReadyToPlay.Register(Bind<&Controller::OnSceneReadyToPlay>(this), 0);
}

void Controller::OnDisableInit() {
    Managers::OnFullscreenViewEnabled -= Bind<&Controller::OnViewEnabled>(this);
    EventManager::OnSettingsChanged -= Bind<&Controller::OnSettingsChanged>(this);
    EventManager::OnSceneReadyToPlay.Remove(Bind<&Controller::OnSceneReadyToPlay>(this));
}

void Controller::OnSettingsChanged(int quality) {
    originalRenderPostProcessing = WantsPostProcessing(static_cast<QualitySettings>(quality));
}

void Controller::OnSceneReadyToPlay() {
    originalRenderPostProcessing =
        WantsPostProcessing(GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->qualitySettings);
    pendingReduction.Stop();
    if (viewCount > 0) ReduceAtEndOfFrame();
    else if (Ref<Camera> camera = Camera::Main()) camera->postEffects = originalRenderPostProcessing;
}

void Controller::Disable3DWorld() {
    Ref<Camera> camera = Camera::Main();
    if (!camera || camera == lastCamera) return;
    lastCamera = camera;
    originalLayerMask = camera->cullingMask;
    originalRenderPostProcessing = camera->postEffects;
    camera->clear = ClearMode::Color;
    camera->postEffects = false;
    camera->cullingMask = uIOnlyLayer;
}

void Controller::Enable3DWorld() {
    Ref<Camera> camera = std::exchange(lastCamera, nullptr);
    if (!camera) return;
    camera->postEffects = originalRenderPostProcessing;
    camera->cullingMask = originalLayerMask;
    camera->clear = ClearMode::Sky;
}
