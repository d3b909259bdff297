#pragma once

#include "engine/audio/audio_source.h"
#include "foundation/init/hooks.h"
#include "vehicle_bridge/parts/car_component.h"

class CarLightController;

// While a car's lights say so, its siren sounds in bursts: a few rounds of a clip, then silence, then another.
class CarSirenAudio : public RaceCarComponent, public IUpdateInit {
public:
    enum class State { Off, Playing, Silent };

    List<Ref<AudioClip>> clips;  // loops; gaps are passed over
    Ref<AudioMixerGroup> mixerGroup;
    std::array<int, 2> randomLoopCount = {2, 4};  // of a burst, both included
    Vector2 randomSilenceTime = {4, 10};          // s
    float fadeInTime = 0.2f, fadeOutTime = 0.8f;  // s
    float volume = 0.7f;
    float pitchRandomness = 0.03f;  // drawn once, so that two cars never sound as one
    Vector3 localPosition = {0, 1.6f, 0};
    float dopplerLevel = 0;
    AudioRolloff rolloffMode = AudioRolloff::Logarithmic;
    float minDistance = 8, maxDistance = 250;  // m

    State CurrentState() const { return state; }

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void StartCycle(bool randomOffset);
    void TickPlaying(float deltaTime);
    void SwitchOff();

    Ref<CarLightController> lights;
    Ref<AudioSource> source;  // none: this car has no siren
    State state = State::Off;
    int loopsLeft = 0;
    int64_t lastTimeSamples = 0;
    float playTime = 0, silenceLeft = 0;  // s
};
