/*
 * Turns pauses and the end of a race into requests to fade the car's master audio. It listens only
 * while enabled, and fades more slowly at the race's end than for a pause.
 */
#include "presentation/car_sound/surroundings/player_car_audio_controller.h"

#include "foundation/events/hubs.h"

DESCRIBE(PlayerCarAudioControllerComponent) {}

namespace {
constexpr float kPauseFade = 0.4f, kRaceEndFade = 2;  // s
}

void PlayerCarAudioControllerComponent::OnEnableInit() {
    RaceCarComponent::OnEnableInit();
    subscriptions.Add(CommonHub::OnGamePaused, Bind<&PlayerCarAudioControllerComponent::OnPauseGame>(this));
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&PlayerCarAudioControllerComponent::OnRaceEnd>(this));
    // Asks for the unpaused level on enabling, so a fade-out from before does not linger.
    OnPauseGame(false);
}

void PlayerCarAudioControllerComponent::OnDisableInit() {
    RaceCarComponent::OnDisableInit();
    subscriptions.Clear();
}

void PlayerCarAudioControllerComponent::OnPauseGame(bool paused) { InGameHub::FadeCarMasterAudio(paused, kPauseFade); }
void PlayerCarAudioControllerComponent::OnRaceEnd() { InGameHub::FadeCarMasterAudio(true, kRaceEndFade); }
