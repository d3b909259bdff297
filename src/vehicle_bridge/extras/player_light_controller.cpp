/*
 * Blinks two light objects from a routine whose handle is kept, so that a new call can replace the
 * running flash.
 */
#include "vehicle_bridge/extras/player_light_controller.h"

DESCRIBE(PlayerLightController) {
    FIELD(flashLeft).MayBeEmpty();
    FIELD(flashRight).MayBeEmpty();
    FIELD(flashOnDuration);
    FIELD(flashOffDuration);
    FIELD(flashCount);
    Operation("PlayFlash", &Self::PlayFlash);
}

void PlayerLightController::PlayFlash() {
    // Two routines at once would switch the same objects against each other.
    flashRoutine.Stop();
    flashRoutine = StartRoutine(Flash());
}

void PlayerLightController::SetFlashVisuals(bool active) {
    if (flashLeft) flashLeft->SetActive(active);
    if (flashRight) flashRight->SetActive(active);
}

Routine PlayerLightController::Flash() {
    // With the defaults this takes 2 × (0.12 + 0.08) = 0.4 s; a count of zero lights nothing.
    for (int blink = 0; blink < flashCount; ++blink) {
        SetFlashVisuals(true);
        co_await Seconds(flashOnDuration);
        SetFlashVisuals(false);
        co_await Seconds(flashOffDuration);
    }
}
