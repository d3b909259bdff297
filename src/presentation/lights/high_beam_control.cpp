// When a car may flash its high beams, and for how long. What is seen of it is in high_beam/.
#include "presentation/car_references.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/car_light_glow_renderer.h"
#include "presentation/lights/car_light_profile.h"
#include "presentation/lights/high_beam/car_high_beam_flash.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

void CarLightController::InitHighBeam() {
    dravikProxy->HighBeamPressed += Bind<&CarLightController::OnHighBeamPressed>(this);
    if (const auto car = carComponentController->Get<CarReferenceHolderOnCarPrefab>()) cameraDirector = car->raceCameraDirector;
    if (cameraDirector) {
        cameraDirector->ModeChanged += Bind<&CarLightController::OnModeChanged>(this);
        cameraDirector->OverrideChanged += Bind<&CarLightController::OnOverrideChanged>(this);
    }
    // Settles the permission for the camera as it is now, since the events tell only of later
    // changes.
    RefreshHighBeamPermission();
    MakeHighBeamFlash();
}

// Without a camera director the flash is always allowed. Losing the permission also ends a flash
// that is under way.
void CarLightController::RefreshHighBeamPermission() {
    const bool allowed = !cameraDirector || (cameraDirector->ActiveMode != RaceCameraMode::Unset &&
                                             cameraDirector->ActiveOverride == RaceCameraOverrideMode::None);
    if (!allowed) StopHighBeamFlash();
    AllowHighBeam(allowed);
}

void CarLightController::AllowHighBeam(bool allowed) {
    // Listeners hear only of real changes, and the new value is stored before they are called.
    if (std::exchange(HighBeamFlashAllowed, allowed) != allowed) HighBeamFlashAllowedChanged(allowed);
}

// Makes the flash once. It returns false while the controller is not initialized or the profile
// has no high beam, and BeginHighBeam then tries again at the next start.
bool CarLightController::MakeHighBeamFlash() {
    if (highBeamFlash) return true;
    if (!initialized || !profile->HighBeam().enabled) return false;
    highBeamFlash =
        std::make_shared<CarHighBeamFlash>(carComponentController->transform, GetInChildren<CarLightGlowRenderer>(true));
    highBeamFlash->Build(profile->HighBeam());
    return true;
}

void CarLightController::OnHighBeamPressed() {
    // A press during a flash is ignored and does not start it over.
    if (HighBeamFlashAllowed && !highBeamActive) StartHighBeamFlash(BlinkClock());
}

// The order counts: the globals read the start and the hold, the tick returns at once unless the
// flash is active, and FitToGround skips a strip that is still hidden.
void CarLightController::BeginHighBeam(float clock, bool hold) {
    if (!MakeHighBeamFlash()) return;
    highBeamStart = clock;
    highBeamActive = true;
    highBeamHold = hold;
    PushHighBeamGlobals();
    highBeamFlash->SetVisible(true);
    TickHighBeamFlash();
}

void CarLightController::PushHighBeamGlobals() const {
    if (highBeamHold) CarHighBeamFlash::PushHoldGlobals(profile->HighBeam(), bloomTier);
    else CarHighBeamFlash::PushGlobals(profile->HighBeam(), highBeamStart, bloomTier);
}

void CarLightController::TickHighBeamFlash() {
    if (!highBeamActive) return;
    highBeamFlash->FitToGround();
    highBeamFlash->UpdateCars();
    const float sinceStart = BlinkClock() - highBeamStart;
    // A held beam has no end of its own and stays until StopHighBeamFlash.
    if (!highBeamHold && sinceStart >= profile->HighBeam().Duration()) return StopHighBeamFlash();
    const bool lit = highBeamHold || profile->HighBeam().IsLit(sinceStart);
    // The car's lamps are applied again only when a pulse begins or ends, not every frame.
    if (std::exchange(highBeamLit, lit) != lit) Apply();
}

void CarLightController::StopHighBeamFlash() {
    // Clearing the flag first makes a second call do nothing, so this may be called at any time,
    // even before a flash was made.
    if (!std::exchange(highBeamActive, false)) return;
    highBeamHold = false;
    highBeamFlash->SetVisible(false);
    CarHighBeamFlash::ClearGlobals();
    if (std::exchange(highBeamLit, false)) Apply();
}
