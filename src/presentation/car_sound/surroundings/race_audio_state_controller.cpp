/*
 * Picks one low-pass cutoff and one reverb level for the cars' sounds and passes them to
 * InGameHub. A camera change or a zone event leads to Apply, which builds the result afresh from
 * exterior, so no event has to undo an earlier one. Init has to come before OnEnableInit, which
 * binds to the director found there; without a director the cockpit settings stay out of the mix.
 */
#include "presentation/car_sound/surroundings/race_audio_state_controller.h"

#include "foundation/events/hubs.h"
#include "presentation/car_references.h"

DESCRIBE(RaceAudioStateController::AudioEnvironment) {
    FIELD(LowpassCutoffHz);
    FIELD(ReverbRoomDb);
}

DESCRIBE(RaceAudioStateController) {
    FIELD(exterior);
    FIELD(cockpit);
    FIELD(enclosed);
    FIELD(cockpitBlendSeconds);
}

RaceAudioStateController::AudioEnvironment RaceAudioStateController::Combine(AudioEnvironment a, AudioEnvironment b) {
    // With the default cockpit {2600, -1800} and enclosed {5000, -600} this gives {2600, -600}.
    return {std::min(a.LowpassCutoffHz, b.LowpassCutoffHz), std::max(a.ReverbRoomDb, b.ReverbRoomDb)};
}

void RaceAudioStateController::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    director = controller->Get<CarReferenceHolderOnCarPrefab>()->raceCameraDirector;
}

void RaceAudioStateController::OnEnableInit() {
    RaceCarComponent::OnEnableInit();
    if (director) director->ModeChanged += Bind<&RaceAudioStateController::OnCameraModeChanged>(this);
    subscriptions.Add(InGameHub::OnRaceAudioZoneChanged, Bind<&RaceAudioStateController::OnZoneChanged>(this));
    activeZones = 0;
    Apply(0);
}

void RaceAudioStateController::OnDisableInit() {
    RaceCarComponent::OnDisableInit();
    if (director) director->ModeChanged -= Bind<&RaceAudioStateController::OnCameraModeChanged>(this);
    subscriptions.Clear();
    activeZones = 0;
    // A blend of 0 goes back to the exterior sound, so that neither cockpit nor tunnel outlasts
    // this component.
    InGameHub::SetCarAudioEnvironment(exterior.LowpassCutoffHz, exterior.ReverbRoomDb, 0);
}

void RaceAudioStateController::OnZoneChanged(RaceAudioZoneKind, bool entered, float blendSeconds) {
    // A count, since zones can overlap: leaving one of two keeps the echo. The floor of 0 absorbs
    // an exit whose entry was not counted.
    activeZones = std::max(activeZones + (entered ? 1 : -1), 0);
    Apply(blendSeconds);
}

void RaceAudioStateController::Apply(float blendSeconds) const {
    AudioEnvironment now = exterior;
    if (director && director->ActiveMode == RaceCameraMode::Cockpit) now = Combine(now, cockpit);
    if (activeZones > 0) now = Combine(now, enclosed);
    InGameHub::SetCarAudioEnvironment(now.LowpassCutoffHz, now.ReverbRoomDb, blendSeconds);
}
