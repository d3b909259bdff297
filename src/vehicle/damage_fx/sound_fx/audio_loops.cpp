// The sounds of a car that last, and follow what it does.
#include "engine/physics/wheel_collider.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/damage_fx/sound_fx/audio.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/nos.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/effects/exhaust.h"

// None without a clip, and in the frame in which it is made: it begins in silence.
AudioSource* Torvex_Audio::Loop(Sound& sound, bool playNow) {
    if (sound.audioClips.empty()) return nullptr;
    if (sound.audioSource) return sound.audioSource.Get();
    sound.audioSource = NewVoice(sound, {.loop = true, .playNow = playNow, .priority = PeripheralPriority});
    return nullptr;
}

// The voice of a short sound that is kept for it.
AudioSource* Torvex_Audio::Standby(Sound& sound) {
    if (!sound.audioSource && !sound.audioClips.empty()) sound.audioSource = NewVoice(sound, {.volume = sound.maxVolume});
    return sound.audioSource.Get();
}

void Torvex_Audio::FadeLoop(Sound& sound, float share) {
    if (AudioSource* voice = Loop(sound))
        voice->volume = FadeSoundValue(voice->volume, Clamp01(share) * sound.maxVolume, effectVolumeSmoothing);
}

void Torvex_Audio::EngineSounds(Torvex_CarController& car) {
    const Torvex_Engine& motor = *car.Engine();
    AudioSource* starter = Standby(sounds.engineStart);
    if (starter && motor.engineStarting && !starter->IsPlaying()) starter->Play();
    engine.Mix(*this, car);
    if (!motor.turboCharged) return;
    Sound& turbo = sounds.turboSound;
    FadeLoop(turbo, BoostShare(motor));
    if (turbo.audioSource) turbo.audioSource->pitch = Lerp(turbo.minPitch, turbo.maxPitch, BoostShare(motor));
    Standby(sounds.blowSound);
}

void Torvex_Audio::Reverse(const Torvex_CarController& car) {
    constexpr float kLoudestKmh = 40;
    Sound& whine = sounds.reverseSound;
    const float share = -car.speed / kLoudestKmh;
    FadeLoop(whine, share);
    if (AudioSource* voice = whine.audioSource.Get())
        voice->pitch = FadeSoundValue(voice->pitch, Lerp(whine.minPitch, whine.maxPitch, share), effectVolumeSmoothing);
}

void Torvex_Audio::Brakes(Torvex_CarController& car) {
    constexpr float kLoudestRpm = 50;
    if (sounds.brakeSound.audioClips.empty()) return;
    const Ref<Torvex_Axle> axle = car.FrontAxle();
    if (!axle || !axle->leftWheelCollider || !axle->rightWheelCollider) return void(Loop(sounds.brakeSound));
    const WheelCollider &left = *axle->leftWheelCollider->WheelCollider(), &right = *axle->rightWheelCollider->WheelCollider();
    const float braking = axle->maxBrakeTorque > 0 ? (left.brakeTorque + right.brakeTorque) / (2 * axle->maxBrakeTorque) : 0;
    const float turning = (std::abs(left.Rpm()) + std::abs(right.Rpm())) / 2 / kLoudestRpm;
    FadeLoop(sounds.brakeSound, Clamp01(braking) * Clamp01(turning));
}

void Torvex_Audio::FlatTyre(Torvex_CarController& car) {
    constexpr float kLoudestRpm = 1000;
    Sound& rumble = sounds.wheelFlatSound;
    if (rumble.audioClips.empty()) return;
    const auto isFlat = [](const Ref<Torvex_WheelCollider>& wheel) { return wheel && wheel->deflated; };
    if (std::ranges::none_of(car.AllWheelColliders(), isFlat)) {
        if (rumble.audioSource) rumble.audioSource->Stop();
    } else if (AudioSource* voice = Loop(rumble, false)) {
        FadeLoop(rumble, car.IsGrounded() ? std::abs(car.tractionWheelRPM2EngineRPM) / kLoudestRpm : 0);
        if (!voice->IsPlaying()) voice->Play();
    }
}

void Torvex_Audio::Nitro(Torvex_CarController& car) {
    if (const Ref<Torvex_Nos>& nos = car.OtherAddonsManager()->Nos()) FadeLoop(sounds.nosSound, nos->nosInUse ? 1 : 0);
}

// One sound for all pipes, unless any of them has its own.
void Torvex_Audio::ExhaustFlame(Torvex_CarController& car) {
    const Ref<Torvex_Exhausts>& exhausts = car.OtherAddonsManager()->Exhausts();
    if (!exhausts || exhausts->Exhaust().empty() || !exhausts->Exhaust()[0]) return;
    Sound& flame = sounds.exhaustFlameSound;
    AudioSource* voice = Loop(flame);
    if (!voice) return;
    const auto hasItsOwn = [](const Ref<Torvex_Exhaust>& pipe) { return pipe && pipe->playBackfireSound; };
    if (!exhausts->Exhaust()[0]->popping || std::ranges::any_of(exhausts->Exhaust(), hasItsOwn)) return voice->Stop();
    if (voice->IsPlaying()) return;
    voice->SetClip(AnyClipOf(flame.audioClips));
    voice->volume = flame.maxVolume;
    voice->Play();
}
