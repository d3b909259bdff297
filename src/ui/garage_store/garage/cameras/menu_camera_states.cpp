/*
 * Makes a rig's camera live by playing the state named after an enumerator. One controller listens
 * for the menu's camera changes, the other for the chosen customization screen and for the closing
 * of its panel. Both subscribe when enabled and let go when disabled.
 */
#include "ui/garage_store/garage/cameras/menu_camera_states.h"

#include "engine/camera/manager_camera.h"
#include "foundation/events/hubs.h"

DESCRIBE_ENUM(MenuCameraState, Initial, Customization, Color, Body, Height, Neon, Plate);

DESCRIBE(MenuCameraStateButton) {
    FIELD(state);
    Operation("Click", &Self::Click);
}

DESCRIBE(MainMenuCameraStateController) { FIELD(cameraAnimator); }

DESCRIBE(CustomizationCameraStateController) {
    FIELD(cameraAnimator);
    FIELD(panelClosedStateName);
}

void MainMenuCameraStateController::OnEnable() {
    subscriptions.Add(CamRigEventManager::OnMenuCameraChanged, Bind<&MainMenuCameraStateController::OnMenuCameraChanged>(this));
}

// Body plays the state "Body", so renaming an enumerator means renaming the rig's state as well.
void MainMenuCameraStateController::OnMenuCameraChanged(MenuCameraState state) { cameraAnimator->Play(EnumName(state)); }

void CustomizationCameraStateController::OnEnable() {
    subscriptions.Add(CarHub::OnSetSelectedCustomizationFromMenuForCamera,
                      Bind<&CustomizationCameraStateController::OnScreenSelected>(this));
    subscriptions.Add(CarHub::OnCustomizationPanelClosed, Bind<&CustomizationCameraStateController::OnPanelClosed>(this));
}

void CustomizationCameraStateController::OnScreenSelected(CustomizationCamState state) { cameraAnimator->Play(EnumName(state)); }
// No enumerator stands behind this name; it is played just as the field holds it.
void CustomizationCameraStateController::OnPanelClosed() { cameraAnimator->Play(panelClosedStateName); }
