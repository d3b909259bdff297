/*
 * Switches the main camera between the world and the interface layer alone, keeping its mask and
 * post-processing flag for the way back. The base class counts the screens and calls
 * Disable3DWorld and Enable3DWorld, while lastCamera marks the camera that is reduced. A change of
 * settings under a covering screen alters only the remembered flag, which takes effect when the
 * world returns.
 */
#include "app/managers/full_screen_ui_controller.h"

#include "engine/render/camera.h"
#include "foundation/events/common.h"
#include "foundation/events/managers.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_type.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/post/scene_post_fx.h"

using namespace Quenbrel::Common;
namespace Managers = Quenbrel::Managers::EventManager;

DESCRIBE(FullScreenUIController) {}

namespace {

Ref<SkarvoltScenePostFX> DrivenEffects() {
    const Ref<SkarvoltScenePostFX> effects = SkarvoltScenePostFX::Active();
    return effects && effects->drivenByGraphicsSettings ? effects : nullptr;
}

// Effects that follow the graphics settings decide alone. Otherwise the quality must have an entry
// that uses the volume, and the current scene must have a volume; a missing entry gives false.
bool WantsPostProcessing(QualitySettings quality) {
    if (const auto effects = DrivenEffects()) return effects->ExpectedPostProcessing();
    const auto& variables = GlobalVariablesHolder_SO::Instance();
    const auto& settings = variables->settingsVariablesHolder_SO;
    const Ref<SettingsType_SO>* type = settings->qualitySettingsSODict.Find(quality);
    return type && *type && (*type)->usePostProcessingVolume && settings->sceneVolumes.Find(variables->CurrentSceneBaseNameEnum);
}

}  // namespace

void FullScreenUIController::OnEnableInit() {
    subscriptions.Add(Managers::OnFullscreenViewEnabled, Bind<&FullScreenUIController::OnViewEnabled>(this));
    subscriptions.Add(EventManager::OnSettingsChanged, Bind<&FullScreenUIController::OnSettingsChanged>(this));
    subscriptions.Add(EventManager::OnSceneReadyToPlay, Bind<&FullScreenUIController::OnSceneReadyToPlay>(this), kWhenReady);
}

void FullScreenUIController::OnDisableInit() { subscriptions.Clear(); }

void FullScreenUIController::OnSettingsChanged(int quality) {
    originalRenderPostProcessing = WantsPostProcessing(static_cast<QualitySettings>(quality));
}

void FullScreenUIController::OnSceneReadyToPlay() {
    originalRenderPostProcessing =
        WantsPostProcessing(GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->qualitySettings);
    pendingReduction.Stop();
    // Screens may still be open when a new scene is ready, and its main camera has to be reduced
    // too.
    if (viewCount > 0) ReduceAtEndOfFrame();
    else if (Ref<Camera> camera = Camera::Main()) camera->postEffects = originalRenderPostProcessing;
}

void FullScreenUIController::Disable3DWorld() {
    Ref<Camera> camera = Camera::Main();
    // Reducing the same camera twice would save the interface mask as the original one, and
    // Enable3DWorld would then leave the world hidden.
    if (!camera || camera == lastCamera) return;
    lastCamera = camera;
    originalLayerMask = camera->cullingMask;
    originalRenderPostProcessing = camera->postEffects;
    camera->clear = ClearMode::Color;
    camera->postEffects = false;
    camera->cullingMask = uIOnlyLayer;
}

void FullScreenUIController::Enable3DWorld() {
    // Clearing lastCamera lets the next Disable3DWorld accept the same camera again. It is null
    // here when the last screen closed before the reduction had run.
    Ref<Camera> camera = std::exchange(lastCamera, nullptr);
    if (!camera) return;
    camera->postEffects = originalRenderPostProcessing;
    if (const auto effects = DrivenEffects()) effects->ApplyToCamera(*camera);
    camera->cullingMask = originalLayerMask;
    camera->clear = ClearMode::Sky;
}
