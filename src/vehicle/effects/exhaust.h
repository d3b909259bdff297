#pragma once

#include "engine/math/curve.h"
#include "vehicle/core/component.h"

class AudioClip;
class AudioSource;
class Camera;
class LensFlare;
class Light;
class ParticleSystem;
class Torvex_Audio;

// One tailpipe, blowing along its forward axis: smoke while the car creeps; flames on nitro, on launch control and on lifting
// off. The smoke is the particle system on its own object.
class Torvex_Exhaust : public Torvex_Component {
public:
    bool flameOnCutOff = false;
    bool flameOnLaunchControl = true;
    float backfireMinRPM = 5000, backfireMaxRPM = 5500;
    bool useOverrunGate = false;  // engine braking decides, and not the engine's speed
    float overrunThreshold = 0.5f;
    float backfireChance = 1;  // of each lift-off
    bool popDuringShifting = true;

    Ref<ParticleSystem> flame;  // a light below it flashes with it
    Color flameColor = {1, 0, 0, 1}, boostFlameColor = {0, 0, 1, 1};
    float nosColorTransitionDuration = 0.25f;  // s
    float flareBrightness = 1;
    bool usePixelLight = true;
    float flameLightRange = 3;  // m
    float flameLightIntensityMultiplier = 8;
    float flameLightFlashDuration = 0.2f;  // s
    Curve flameLightCurve = Curve({{0, 0}, {0.05f, 1}, {0.2f, 0}});
    float flameLightBaseIntensity = 0.3f;  // after the flash
    float flameLightFlicker = 0.1f, flameLightFlickerFrequency = 15;

    bool playBackfireSound = true;
    List<Ref<AudioClip>> backfireClips;  // none: those of the settings
    float backfireSoundVolume = 0.5f, backfirePitchRandomness = 0.15f;
    float backfireSoundMinDistance = 1, backfireSoundMaxDistance = 15;  // m
    bool triggerCameraShake = true;
    float backfireShakeIntensity = 0.5f, nosIgnitionShakeIntensity = 0.3f;

    // The smoke, at idle and at full throttle.
    float minEmission = 5, maxEmission = 20;  // particles a second
    float minSize = 1, maxSize = 4;           // m
    float minSpeed = 0.1f, maxSpeed = 1;      // m/s

    bool popping = false;  // flames come out
    float finalFlareBrightness = 0;

    void Start();
    void Update();

private:
    void Smoke(const Torvex_CarController& car);
    void Flame(Torvex_CarController& car);
    bool LiftOffBackfires(const Torvex_CarController& car);
    void Ignite(bool nosActive);
    void Burn();
    void Extinguish();
    void UpdateLensFlare();
    void TriggerCameraShake(float intensity);

    Ref<ParticleSystem> particle;
    Ref<Light> flameLight;
    Ref<LensFlare> lensFlare;
    Ref<Torvex_Audio> cachedAudio;
    Ref<AudioSource> audioSource;
    Vector2 flameSpeed;  // as the template has it
    float noiseOffset = 0;

    bool backfireArmed = false, backfireRollPassed = true;
    bool wasNosActive = false;
    float flameTime = 0, currentFlashTime = 0, nosActiveTime = 0;  // s: of this lift-off, since ignition, of nitro
};

class Torvex_Exhausts : public Torvex_Component {
public:
    const List<Ref<Torvex_Exhaust>>& Exhaust() const { return _exhausts; }
    void GetAllExhausts() { _exhausts = GetAllInChildren<Torvex_Exhaust>(true); }
    void Awake() override;

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    List<Ref<Torvex_Exhaust>> _exhausts;
};
