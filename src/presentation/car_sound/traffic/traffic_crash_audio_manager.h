#pragma once

#include "presentation/car_sound/traffic/traffic_audio_base.h"

// Wrecks near the player: their tyres cry while they slide, and some drivers honk while they are pushed along.
class TrafficCrashAudioManager : public TrafficAudioBase {
public:
    Ref<AudioClip> skidClip;                                      // a loop
    float skidStartSlip = 2, skidStopSlip = 1, skidFullSlip = 8;  // m/s sideways
    float skidMinVolume = 0.35f;                                  // share, at skidStartSlip
    float skidVolume = 1;
    Vector2 skidPitchRange = {0.9f, 1.1f};
    float skidFadeInTime = 0.08f, skidFadeOutTime = 0.25f;  // s, over the whole range

    Ref<AudioClip> hornClip;
    float hornVolume = 1;
    float hornProbability = 0.5f;           // that a driver honks at all
    Vector2 hornFirstDelay = {0.3f, 0.9f};  // s
    Vector2 hornInterval = {1.5f, 3.5f};    // s

    TrafficCrashAudioManager();
    void Awake();
    void Update();
    void LateUpdate();
    void OnDisable();

private:
    struct Voice {
        Ref<AudioSource> skid, horn;  // on one object
        Ref<TrafficCar> car;
        bool skidActive = false;
        bool hornAllowed = false;
        std::optional<float> hornTimer;  // s; none while it is not pushed
    };
    bool NeedsVoice(const Ref<TrafficCar>& car) const;
    void Assign(Voice& voice, const Ref<TrafficCar>& car) const;
    void TickVoice(Voice& voice, float deltaTime) const;
    void TickSkid(Voice& voice, float slip, float deltaTime) const;
    void TickHorn(Voice& voice, bool pushed, float deltaTime) const;
    static void Free(Voice& voice);

    List<Voice> voices;
};
