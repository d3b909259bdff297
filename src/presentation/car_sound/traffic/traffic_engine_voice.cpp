/*
 * Plays one traffic car's engine as a stack of looped layers, mixed by revs and load that are
 * derived from its speed. Assign takes a car and sets the starting state, then Tick fades, follows
 * the car, updates the state and applies it to the sources. A set profile marks the voice as
 * taken, and ReleaseImmediate clears it once a fade has ended or the car has gone.
 */
#include "presentation/car_sound/traffic/traffic_engine_voice.h"

#include "engine/physics/rigid_body.h"
#include "presentation/car_sound/traffic/traffic_audio_base.h"
#include "traffic/car/traffic_car.h"
#include "traffic/car/traffic_engine_sound_profile.h"

namespace {
constexpr float kMsToKmh = 3.6f;
}

void TrafficEngineVoice::Init(int layerCount, const VoiceSettings& settings) {
    for (int i = 0; i < layerCount; ++i) sources.push_back(AddVoice(*object, settings));
}

void TrafficEngineVoice::Assign(const Ref<TrafficCar>& next) {
    ReleaseImmediate();
    car = next;
    // The car must have a profile, as it is used at once; the manager ranks no car without one.
    profile = car->EngineSoundProfile();
    // Starting from the present speed and the matching revs avoids a false burst of acceleration
    // and a sweep up from zero.
    prevSpeed = GetSpeed();
    smoothedAccel = 0;
    load = 0.5f;
    rpm01 = profile->ComputeTargetRpm01(prevSpeed * kMsToKmh);
    for (int i = 0; i < sources.Count(); ++i) {
        sources[i]->volume = 0;
        // Sources beyond the profile's layers lose the clip that the previous car may have left.
        sources[i]->SetClip(i < profile->layers.Count() ? profile->layers[i].clip : nullptr);
    }
    transform->SetPosition(car->AudioAnchor()->Position());
}

void TrafficEngineVoice::ReleaseImmediate() {
    for (const Ref<AudioSource>& source : sources)
        if (source) source->Stop();
    car = nullptr;
    profile = nullptr;
    fade = 0;
    releasing = false;
}

bool TrafficEngineVoice::Tick(float deltaTime) {
    if (IsFree()) return false;
    fade = MoveTowards(fade, releasing ? 0 : 1, deltaTime / FadeDuration);
    // A car that has left the road ends the sound at once; a release waits until the fade reaches
    // 0.
    if (!IsOnTheRoad(car) || (releasing && fade <= 0)) {
        ReleaseImmediate();
        return true;
    }
    transform->SetPosition(car->AudioAnchor()->Position());
    // Acceleration is a difference divided by deltaTime, so a frame without time must not get
    // there.
    if (deltaTime > 0) UpdateEngineState(deltaTime);
    ApplyLayers();
    return false;
}

float TrafficEngineVoice::GetSpeed() const {
    return car->IsPhysicallySimulated() && car->Body() ? car->Body()->Velocity().Length() : car->CurrentSpeed();
}

void TrafficEngineVoice::UpdateEngineState(float deltaTime) {
    constexpr float kCoasting = -2, kFullLoad = 1;  // m/s²
    const auto follow = [deltaTime](float& value, float target, float rate) {
        // The exponential makes the smoothing independent of the frame rate: at a rate of 8 about
        // 63% of the gap closes in 0.125 s.
        value = Lerp(value, target, 1 - std::exp(-rate * deltaTime));
    };
    const float speed = GetSpeed();
    // The exchange yields the old speed and stores the new one for the next frame.
    follow(smoothedAccel, (speed - std::exchange(prevSpeed, speed)) / deltaTime, AccelSmoothRate);
    // Steady speed means a load of about 0.67, as 0 lies two thirds of the way from -2 to 1.
    follow(load, InverseLerp(kCoasting, kFullLoad, smoothedAccel), LoadSmoothRate);
    follow(rpm01, profile->ComputeTargetRpm01(speed * kMsToKmh), RpmSmoothRate);
}

void TrafficEngineVoice::ApplyLayers() {
    const int count = std::min(profile->layers.Count(), sources.Count());
    for (int i = 0; i < count; ++i) {
        AudioSource& source = *sources[i];
        const float weight = profile->LayerWeight(i, count, rpm01);
        if (weight <= 0.001f || !source.Clip()) {
            source.Stop();
            continue;
        }
        source.pitch = profile->LayerPitch(i, count, rpm01) * Lerp(0.95f, 1, load);
        // At a load of 0.5 the volume factor is 0.775, and the pitch factor above is 0.975.
        source.volume = fade * profile->volume * Lerp(0.55f, 1, load) * weight;
        if (!source.IsPlaying()) PlayFromAnywhere(source);
    }
}
