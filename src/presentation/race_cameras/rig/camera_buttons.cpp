#include "presentation/race_cameras/rig/camera_buttons.h"

#include "foundation/events/hubs.h"

DESCRIBE(ChangeCameraButton) { Operation("ChangeCamera", &Self::ChangeCamera); }
DESCRIBE(LookBackCameraButton) {}

void ChangeCameraButton::ChangeCamera() { RaceHub::ChangeCamera(); }

void LookBackCameraButton::OnPointerDown(PointerEvent& event) {
    if (activePointerId) return;
    activePointerId = event.pointer;
    RaceHub::LookBackCamera(true);
}

void LookBackCameraButton::OnPointerUp(PointerEvent& event) {
    if (activePointerId == event.pointer) Release();
}

void LookBackCameraButton::Release() {
    if (std::exchange(activePointerId, std::nullopt)) RaceHub::LookBackCamera(false);
}
