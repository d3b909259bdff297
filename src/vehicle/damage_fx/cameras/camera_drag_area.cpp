/*
 * Passes a pointer drag on to the player's current camera, and drops it when there is none or it
 * is inactive.
 */
#include "vehicle/damage_fx/cameras/camera_drag_area.h"

#include "vehicle/core/scene_manager.h"
#include "vehicle/damage_fx/cameras/simulation_camera.h"

DESCRIBE(Torvex_UI_CameraDrag) {}

void Torvex_UI_CameraDrag::OnDrag(PointerEvent& event) {
    const Ref<Torvex_Camera>& camera = TorvexSceneManager()->activePlayerCamera;
    if (camera && camera->IsCameraActive()) camera->OnDrag(event);
}
