/*
 * Sounds a car's siren in bursts while its lights have the siren on. Each update steps a small
 * state machine: off, playing a few rounds of a random clip, silent for a random time, then
 * playing again. The volume is worked out anew in each playing frame from the fades at both ends
 * of the burst.
 */
#include "presentation/car_sound/surroundings/car_siren_audio.h"

#include "engine/audio/voices.h"
#include "engine/math/random.h"
#include "presentation/lights/car_light_controller.h"

DESCRIBE(CarSirenAudio) {
    FIELD(clips);
    FIELD(mixerGroup).MayBeEmpty();
    FIELD(randomLoopCount);
    FIELD(randomSilenceTime);
    FIELD(fadeInTime);
    FIELD(fadeOutTime);
    FIELD(volume);
    FIELD(pitchRandomness);
    FIELD(localPosition);
    FIELD(dopplerLevel);
    FIELD(rolloffMode);
    FIELD(minDistance);
    FIELD(maxDistance);
}

void CarSirenAudio::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    std::erase(clips, nullptr);
    lights = controller->GetCarComponent<CarLightController>();
    // The source stays empty here, which is why UpdateInit and SwitchOff check for it.
    if (!lights || clips.empty()) return SetEnabled(false);
    source = MakeVoice("Siren Audio", controller->transform,
                       {.group = mixerGroup,
                        .minDistance = minDistance,
                        .maxDistance = maxDistance,
                        .rolloff = rolloffMode,
                        .dopplerLevel = dopplerLevel,
                        .loop = true,
                        .volume = 0});
    source->pitch = RandomPitch(pitchRandomness);
    source->transform->SetLocalPosition(localPosition);
}

void CarSirenAudio::OnDisableInit() {
    RaceCarComponent::OnDisableInit();
    SwitchOff();
}

void CarSirenAudio::SwitchOff() {
    if (std::exchange(state, State::Off) != State::Off && source) source->Stop();
}

void CarSirenAudio::UpdateInit(float deltaTime) {
    if (!source) return;
    // Comes before the other cases, so switching off cuts the burst at once, without the fade.
    if (!lights->sirenOn) SwitchOff();
    else if (state == State::Off) StartCycle(true);
    else if (state == State::Playing) TickPlaying(deltaTime);
    else if ((silenceLeft -= deltaTime) <= 0) StartCycle(false);
}

void CarSirenAudio::StartCycle(bool randomOffset) {
    source->SetClip(AnyClipOf(clips));
    source->volume = 0;
    if (randomOffset) PlayFromAnywhere(*source);
    else source->Play();
    // The upper end is left out of the draw, hence the 1: {2, 4} gives 2, 3 or 4 rounds. After a
    // random offset the first round is a shortened one.
    loopsLeft = Random::Range(randomLoopCount[0], randomLoopCount[1] + 1);
    // Read after playing has begun, so that a start in the middle is not taken for a wrap.
    lastTimeSamples = source->TimeSamples();
    playTime = 0;
    state = State::Playing;
}

void CarSirenAudio::TickPlaying(float deltaTime) {
    const int64_t position = source->TimeSamples();
    // The position falls back only when the clip loops, which ends a round.
    if (position < std::exchange(lastTimeSamples, position)) --loopsLeft;
    playTime += deltaTime;
    const AudioClip& clip = *source->Clip();
    const float samplesPerSecond = source->pitch * static_cast<float>(clip.Frequency());
    // The end matters only in the last round, so before that it counts as infinitely far. Pitch is
    // part of the rate because a higher one uses up the samples sooner.
    const float timeLeft = loopsLeft > 1 ? INFINITY : static_cast<float>(clip.Frames() - position) / samplesPerSecond;
    if (loopsLeft > 0 && timeLeft > 0) {
        // A fade time of 0 gives full volume without dividing. With 0.4 s left of a 0.8 s fade the
        // factor is 0.5, so a volume of 0.7 becomes 0.35.
        const auto faded = [](float time, float within) { return time < within ? time / within : 1; };
        source->volume = volume * std::min(faded(playTime, fadeInTime), faded(timeLeft, fadeOutTime));
        return;
    }
    source->Stop();
    silenceLeft = Random::Range(randomSilenceTime.x, randomSilenceTime.y);
    state = State::Silent;
}
