/*
 * Times the heartbeat of a delivery's patient and plays its sounds. One clock runs from lub to
 * lub: reaching the period starts a beat, and a shorter delay after it brings the dub. The period
 * is worked out anew each frame from the patient's present pulse, so the rhythm follows his
 * condition. The end of the race, a terminal failure or disabling stops it.
 */
#include "race/modes/ambulance_game_mode_controller.h"

#include "career/catalogue/race.h"
#include "foundation/events/hubs.h"
#include "presentation/car_sound/surroundings/ambulance_heartbeat_audio.h"
#include "race/objectives/delivery_objective.h"

DESCRIBE(AmbulanceGameModeController) {
    FIELD(heartbeatAudio).MayBeEmpty();
    FIELD(dubDelayAtRest);
    FIELD(dubDelayPeriodFraction);
}

bool AmbulanceGameModeController::HasPatient() const { return _def && _def->subType == DeliverySubType::Ambulance; }
// 120 beats a minute give 0.5 s. The floor of 1 prevents a division by zero and limits the period
// to 60 s. Needs _def, which HasPatient has checked wherever a beat is running.
float AmbulanceGameModeController::BeatPeriod() const { return 60 / std::max(_def->CurrentBpm(), 1.f); }
float AmbulanceGameModeController::HeartbeatIntensity() const { return _def ? _def->BpmRatio() : 0; }

void AmbulanceGameModeController::FirstInit() {
    DeliveryGameModeController::FirstInit();
    _def = PlayedRace().GetObjectiveByType<DeliveryObjective>();
    if (heartbeatAudio && HasPatient()) heartbeatAudio->Prepare();
}

void AmbulanceGameModeController::OnEnableInit() {
    DeliveryGameModeController::OnEnableInit();
    subscriptions.Add(InGameHub::OnObjectiveFailedTerminally,
                      Bind<&AmbulanceGameModeController::OnObjectiveFailedTerminally>(this));
    ResetHeartbeat();
}

void AmbulanceGameModeController::OnDisableInit() {
    DeliveryGameModeController::OnDisableInit();
    StopHeartbeat();
    if (heartbeatAudio) heartbeatAudio->Stop();
}

void AmbulanceGameModeController::ResetHeartbeat() {
    dubPending = false;
    IsBeating = HasPatient();
    // Adding a frame's time to the largest float leaves it unchanged, so these stay at kNever
    // until the first sound.
    TimeSinceLub = TimeSinceDub = kNever;
    beatClock = IsBeating ? BeatPeriod() : 0;  // so that the first beat comes at once
}

void AmbulanceGameModeController::StopHeartbeat() { IsBeating = dubPending = false; }

void AmbulanceGameModeController::UpdateInit(float deltaTime) {
    if (!IsBeating) return;
    TimeSinceLub += deltaTime;
    TimeSinceDub += deltaTime;
    beatClock += deltaTime;
    const float period = BeatPeriod();

    // At 60 beats a minute the dub follows after 0.3 s, at 120 after 0.175 s. It is tested before
    // the next lub, so a long frame that passes both still plays the dub that was due.
    if (dubPending && beatClock >= std::min(dubDelayAtRest, period * dubDelayPeriodFraction)) {
        dubPending = false;
        TimeSinceDub = 0;
        if (heartbeatAudio) heartbeatAudio->PlayDub(HeartbeatIntensity());
    }
    if (beatClock >= period) {
        dubPending = true;
        TimeSinceLub = 0;
        // Keeps the remainder so the rhythm doesn't drift: 0.52 s at a period of 0.5 leaves 0.02.
        // After a gap of more than two periods it starts from 0, or the missed beats would follow
        // in a burst.
        beatClock = beatClock - period > period ? 0 : beatClock - period;
        if (heartbeatAudio) heartbeatAudio->PlayLub(HeartbeatIntensity());
    }
}

void AmbulanceGameModeController::OnObjectiveFailedTerminally(Ref<ObjectiveBase> objective) {
    // Other objectives may fail without silencing the heart, and a heart already stopped gets no
    // second flatline.
    if (!IsBeating || objective != _def.Get()) return;
    StopHeartbeat();
    // Only a condition below the threshold is heard as a flatline. After another kind of failure
    // the beat just ends.
    if (heartbeatAudio && _def->currentCondition < _def->failThreshold) heartbeatAudio->PlayFlatline();
}

void AmbulanceGameModeController::OnRaceEnd() {
    DeliveryGameModeController::OnRaceEnd();
    StopHeartbeat();
}
