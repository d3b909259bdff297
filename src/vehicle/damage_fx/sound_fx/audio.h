#pragma once

#include "engine/audio/voices.h"
#include "vehicle/core/component.h"
#include "vehicle/damage_fx/sound_fx/audio_source_factory.h"
#include "vehicle/damage_fx/sound_fx/drivetrain_events.h"
#include "vehicle/damage_fx/sound_fx/engine_layers.h"

// The sounds of a simulated car. Each is made when it is first needed, and left out when it has no clip.
class Torvex_Audio : public Torvex_Component {
public:
    static constexpr float AUDIO_DEADZONE = 0.04f;  // volumes and pitches below it are silence
    static constexpr int defaultPriority = 128, PeripheralPriority = 160, playerPriorityBonus = 32;
    static constexpr int OneShotPoolSize = 4;

    struct Sound {
        Vector3 localPosition;
        float minDistance = 5, maxDistance = 50;  // m
        float maxVolume = 1;
        float minPitch = 1, maxPitch = 1;  // of the turbo and of the reverse gear
        List<Ref<AudioClip>> audioClips;   // one is chosen by chance
        Ref<AudioSource> audioSource;      // the latest voice
    };
    struct Sounds {
        Sound engineStart = {{0, 0, 1.5f}, 5, 65};
        Sound gearboxSound = {{0, -0.25f, 0.5f}, 3, 15};
        Sound crashSound = {{}, 10, 100};
        Sound reverseSound = {{}, 5, 60, 0.8f, 0.8f, 1};
        Sound windSound = {{}, 5, 50, 0.1f};
        Sound brakeSound = {{}, 10, 100, 0.25f};
        Sound nosSound = {{0, 0, -1.5f}, 5, 70};
        Sound turboSound = {{0, 0, 1.5f}, 5, 50, 0.2f};
        Sound exhaustFlameSound = {{0, -0.35f, -1.75f}, 5, 80};
        Sound blowSound = {{0, -0.2f, -1.5f}, 3, 20, 0.2f};
        Sound limiterSound = {{0, 0, 1.5f}, 5, 60, 0.8f};
        Sound wheelDeflateSound = {{}, 5, 25};
        Sound wheelInflateSound = {{}, 5, 25};
        Sound wheelFlatSound = {{}, 5, 50};
    };

    bool beginsWithDefaults = false;  // ResetToDefaults when it wakes
    Ref<AudioMixerGroup> audioMixer;  // or none
    EngineLayers engine;
    Sounds sounds;
    float effectVolumeSmoothing = 0;  // 1/s; 0: at once
    float pitchRandomness = 0;        // of short sounds
    bool normalizeCrashByMass = false;
    float crashMaxVolumeReference = 20000;  // N·s, or that for each kg
    float crashVolumeExponent = 0.5f;

    bool nextShiftIsSilent = false;  // the car is put into a gear, and nobody shifts
    int PooledOneShotCount = 0, LimiterOneShotCount = 0;  // started so far

    void ResetToDefaults();  // every sound that the simulation's settings have
    void ReloadBlendMode() { engine.ResolveBlendMode(); }
    void DisableEngineSounds() { engine.DisableEngineSounds(); }  // for good
    float EngineOverrun01() const { return engine.EngineOverrun01(); }
    float CurrentEngineLoad() { return engine.ResolveEngineLoad(*CarController()); }
    int EffectivePriority(int basePriority) const { return Clamp(basePriority + priorityBias, 0, 256); }
    // In this car's group and with its priority; named after its clip, unless it has a name.
    Ref<AudioSource> NewVoice(Vector3 localPosition, Torvex_AudioSource::Wish wish);

    void OnCollision(const Collision& collision);
    void DeflateWheel() { PlayOnce(sounds.wheelDeflateSound, sounds.wheelDeflateSound.maxVolume); }
    void InflateWheel() { PlayOnce(sounds.wheelInflateSound, sounds.wheelInflateSound.maxVolume); }

    void Awake() override;
    void OnEnable() override;
    void Start();
    void FixedUpdate();
    void Update();
    void OnDisable() override;

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    // audio.cpp
    void OnVehicleChangedToVehicle(Ref<Torvex_CarController> newVehicle);
    void SetPlayerPriorityBias(bool isPlayer);
    Ref<AudioSource> NewVoice(const Sound& sound, Torvex_AudioSource::Wish wish);
    Ref<AudioSource> PlayOnce(Sound& sound, float volume);
    void PlayEvent(const DrivetrainEventLatch::Latched& latched);
    bool PlayPooledOneShot(Sound& sound);
    int CountPoolPlaying(const List<Ref<AudioClip>>& clips) const;

    // audio_loops.cpp
    AudioSource* Loop(Sound& sound, bool playNow = true);
    AudioSource* Standby(Sound& sound);
    void FadeLoop(Sound& sound, float share);
    void EngineSounds(Torvex_CarController& car);
    void Reverse(const Torvex_CarController& car);
    void Brakes(Torvex_CarController& car);
    void FlatTyre(Torvex_CarController& car);
    void Nitro(Torvex_CarController& car);
    void ExhaustFlame(Torvex_CarController& car);

    DrivetrainEventLatch events;
    VoiceRing oneShotPool;
    List<Ref<AudioSource>> crashAudioSources;  // the oldest first
    List<Ref<SceneObject>> switchedOff;        // voices that were active when it was disabled
    int priorityBias = 0;
};
