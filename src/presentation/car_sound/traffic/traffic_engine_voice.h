#pragma once

#include "engine/audio/voices.h"

class TrafficCar;
class TrafficEngineSoundProfile_SO;

// The engine of one traffic car at a time. Such a car has none, so revs and load are guessed from how it moves.
class TrafficEngineVoice : public Component {
public:
    static constexpr float FadeDuration = 0.15f;                                        // s
    static constexpr float RpmSmoothRate = 8, AccelSmoothRate = 5, LoadSmoothRate = 4;  // 1/s

    void Init(int layerCount, const VoiceSettings& settings);
    const Ref<TrafficCar>& Car() const { return car; }
    bool IsFree() const { return !profile; }  // a car that has ended holds it until the next Tick
    bool IsReleasing() const { return releasing; }

    void Assign(const Ref<TrafficCar>& next);
    void Release() { releasing = !IsFree(); }  // it fades first
    void Keep() { releasing = false; }
    void ReleaseImmediate();
    bool Tick(float deltaTime);  // true: it has just become free

private:
    float GetSpeed() const;  // m/s
    void UpdateEngineState(float deltaTime);
    void ApplyLayers();

    List<Ref<AudioSource>> sources;
    Ref<TrafficCar> car;
    Ref<TrafficEngineSoundProfile_SO> profile;
    float fade = 0;
    bool releasing = false;
    float prevSpeed = 0;      // m/s
    float smoothedAccel = 0;  // m/s²
    float load = 0, rpm01 = 0;
};
