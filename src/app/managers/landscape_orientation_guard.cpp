/*
 * Allows the two landscape orientations alone, at the start of the program and whenever the focus
 * returns. A screen found in portrait is first forced to landscape left and gets automatic
 * rotation back two frames later; otherwise that is set at once.
 */
#include "app/managers/landscape_orientation_guard.h"

#include "engine/app/loop.h"
#include "engine/services/device.h"

namespace {
// Registers Bootstrap while statics are set up, so nobody has to call it.
const AtStart bootstrap(StartMoment::BeforeFirstScene, &LandscapeOrientationGuard::Bootstrap);
}

void LandscapeOrientationGuard::Bootstrap() {
    Apply();
    Loop::OnFocus += &LandscapeOrientationGuard::OnFocusChanged;
}

void LandscapeOrientationGuard::OnFocusChanged(bool focused) {
    if (focused) Apply();
}

void LandscapeOrientationGuard::Apply() {
    Device& device = Device::Get();
    // The permissions come before automatic rotation, which then has only the two landscape sides
    // to choose from.
    device.AllowRotation(ScreenOrientation::LandscapeLeft, true);
    device.AllowRotation(ScreenOrientation::LandscapeRight, true);
    device.AllowRotation(ScreenOrientation::Portrait, false);
    device.AllowRotation(ScreenOrientation::PortraitUpsideDown, false);
    const ScreenOrientation held = device.Orientation();
    if (held == ScreenOrientation::Portrait || held == ScreenOrientation::PortraitUpsideDown) {
        device.SetOrientation(ScreenOrientation::LandscapeLeft);
        StartRoutine(RestoreAutoRotationAsync());
    } else {
        device.SetOrientation(ScreenOrientation::Automatic);
    }
}

Routine LandscapeOrientationGuard::RestoreAutoRotationAsync() {
    co_await NextFrame();
    co_await NextFrame();
    Device::Get().SetOrientation(ScreenOrientation::Automatic);
}
