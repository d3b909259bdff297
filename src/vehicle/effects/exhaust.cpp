/*
 * Turns the car's throttle, nitro, launch control and engine state into one tailpipe's smoke,
 * flames, light, bang and lens flare. Start looks up the parts once and gives up when there is no
 * smoke system. Each Update then runs smoke, flames and flare in that order, because the flare
 * reads the popping flag and the light intensity that the flame step has just set. The flame step
 * either puts everything out, or ignites once and then burns frame by frame.
 */
#include "vehicle/effects/exhaust.h"

#include "engine/audio/voices.h"
#include "engine/math/noise.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"
#include "engine/render/camera.h"
#include "engine/render/lens_flare.h"
#include "engine/render/light.h"
#include "vehicle/core/addon.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/cameras/simulation_camera.h"
#include "vehicle/damage_fx/sound_fx/audio.h"
#include "vehicle/drivetrain/engine.h"

DESCRIBE(Torvex_Exhaust) {
    FIELD(flameOnCutOff);
    FIELD(flameOnLaunchControl);
    FIELD(backfireMinRPM);
    FIELD(backfireMaxRPM);
    FIELD(useOverrunGate);
    FIELD(overrunThreshold);
    FIELD(backfireChance);
    FIELD(popDuringShifting);
    FIELD(flame).MayBeEmpty();
    FIELD(flameColor);
    FIELD(boostFlameColor);
    FIELD(nosColorTransitionDuration);
    FIELD(flareBrightness);
    FIELD(usePixelLight);
    FIELD(flameLightRange);
    FIELD(flameLightIntensityMultiplier);
    FIELD(flameLightFlashDuration);
    FIELD(flameLightCurve);
    FIELD(flameLightBaseIntensity);
    FIELD(flameLightFlicker);
    FIELD(flameLightFlickerFrequency);
    FIELD(playBackfireSound);
    FIELD(backfireClips);
    FIELD(backfireSoundVolume);
    FIELD(backfirePitchRandomness);
    FIELD(backfireSoundMinDistance);
    FIELD(backfireSoundMaxDistance);
    FIELD(triggerCameraShake);
    FIELD(backfireShakeIntensity);
    FIELD(nosIgnitionShakeIntensity);
    FIELD(minEmission);
    FIELD(maxEmission);
    FIELD(minSize);
    FIELD(maxSize);
    FIELD(minSpeed);
    FIELD(maxSpeed);
}
DESCRIBE(Torvex_Exhausts) { Order(-5); }

namespace {
constexpr float kSmokeUpToKmh = 25;
constexpr float kLiftedThrottle = 0.25f;
constexpr float kLongestBackfire = 0.5f;  // s
constexpr float kNosFlamesFrom = 0.75f;
}  // namespace

// The list is taken once here, so a tailpipe added later is missing from it until GetAllExhausts
// is called again.
void Torvex_Exhausts::Awake() {
    Torvex_Component::Awake();
    GetAllExhausts();
}

bool Torvex_Exhausts::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::Exhausts, this); }

void Torvex_Exhaust::Start() {
    if (CarController()) cachedAudio = CarController()->GetInChildren<Torvex_Audio>(true);
    particle = Get<ParticleSystem>();
    if (!particle) {
        LogError("No particle system was found on the exhaust " + object->name + ". Disabling it.");
        return SetEnabled(false);
    }
    if (flame) {
        // Ignite scales this remembered speed by a random factor; scaling the current speed
        // instead would let the factors pile up from bang to bang.
        flameSpeed = flame->speed;
        flame->emits = false;
        flameLight = flame->GetInChildren<Light>();
    }
    if (flameLight) {
        flameLight->range = flameLightRange;
        // Auto is drawn per pixel too. PerPixel would also put a far rival's flames before the player's headlights.
        flameLight->renderMode = usePixelLight ? LightRenderMode::Auto : LightRenderMode::PerVertex;
    }
    // Gives each tailpipe its own place in the noise, so that two of them do not flicker in step.
    noiseOffset = Random::Range(0.f, 1000.f);
    lensFlare = GetInChildren<LensFlare>();
    // The rest of Start is sound only; setup for anything else has to stay above this return.
    if (!playBackfireSound) return;

    VoiceSettings voice;
    voice.minDistance = backfireSoundMinDistance;
    voice.maxDistance = backfireSoundMaxDistance;
    voice.rolloff = AudioRolloff::Logarithmic;
    voice.priority =
        cachedAudio ? cachedAudio->EffectivePriority(Torvex_Audio::PeripheralPriority) : Torvex_Audio::PeripheralPriority;
    if (cachedAudio) voice.group = cachedAudio->audioMixer;
    audioSource = AddVoice(*object, voice);
    if (backfireClips.empty() && Torvex_Settings::Instance()) backfireClips = Torvex_Settings::Instance()->exhaustFlameClips;
}

void Torvex_Exhaust::Update() {
    if (!particle) return;
    if (!CarController() || !CarController()->Engine()) {
        particle->emits = false;
        return;
    }
    Smoke(*CarController());
    if (flame) Flame(*CarController());
    if (lensFlare) UpdateLensFlare();
}

void Torvex_Exhaust::Smoke(const Torvex_CarController& car) {
    particle->emits = car.engineRunning && car.absoluteSpeed() <= kSmokeUpToKmh;
    if (!particle->emits) return;
    // Scales the maximum by the throttle and keeps it from falling below the minimum. With 5 and
    // 20, a throttle of 0.1 gives 2 and so 5, while 0.5 gives 10.
    const auto byThrottle = [&](float least, float most) { return Clamp(most * car.throttleInput_V, least, most); };
    particle->rate = byThrottle(minEmission, maxEmission);
    particle->speed = Vector2{1, 1} * byThrottle(minSpeed, maxSpeed);
    particle->size = Vector2{1, 1} * byThrottle(minSize, maxSize);
}

void Torvex_Exhaust::Flame(Torvex_CarController& car) {
    if (!car.engineRunning) return Extinguish();
    const bool nosActive = car.nosInput_V >= kNosFlamesFrom;
    const bool launching = flameOnLaunchControl && car.Engine()->launchControlActive && car.Engine()->cutFuel;
    // The lift-off test stands first so that it runs even on nitro or launch control; behind a
    // short circuit its timer and its roll would go stale.
    if (!LiftOffBackfires(car) && !nosActive && !launching) return Extinguish();
    // Nitro that joins flames already burning ignites again, with its own shake. The test needs
    // last frame's wasNosActive, so it comes before the update below, while Burn needs the new
    // value and comes after it.
    if (!popping || (nosActive && !wasNosActive)) Ignite(nosActive);
    wasNosActive = nosActive;
    nosActiveTime = nosActive ? nosActiveTime + Time::Delta() : 0;
    Burn();
}

// Chance is asked once for each lift-off.
bool Torvex_Exhaust::LiftOffBackfires(const Torvex_CarController& car) {
    // Burn adds to this time only while flames are out, so a lift-off gets half a second of flames
    // in all. After that the result stays false until the throttle is back at a quarter.
    if (car.throttleInput_V >= kLiftedThrottle) flameTime = 0;
    if (car.throttleInput_V > kLiftedThrottle) return backfireArmed = false;
    // The exchange yields the old flag, so the roll falls on the first frame of the lift-off and
    // its result holds for the rest. Rolling every frame would let even a small chance succeed
    // almost at once.
    if (!std::exchange(backfireArmed, true)) backfireRollPassed = Random::Chance(backfireChance);
    // Without a working audio component the overrun gate cannot be read, and the engine speed
    // window decides instead: with 5000 to 5500, 5200 passes and 5600 does not.
    const bool gateOpen = useOverrunGate && cachedAudio && cachedAudio->IsActiveAndEnabled()
                              ? cachedAudio->EngineOverrun01() >= overrunThreshold
                              : car.engineRPM >= backfireMinRPM && car.engineRPM <= backfireMaxRPM;
    return flameOnCutOff && gateOpen && backfireRollPassed && flameTime <= kLongestBackfire &&
           (popDuringShifting || !car.shiftingNow);
}

void Torvex_Exhaust::Ignite(bool nosActive) {
    currentFlashTime = 0;
    if (playBackfireSound && audioSource && !backfireClips.empty()) {
        audioSource->SetClip(AnyClipOf(backfireClips));
        audioSource->volume = backfireSoundVolume;
        audioSource->pitch = RandomPitch(backfirePitchRandomness);
        audioSource->Play();
    }
    if (triggerCameraShake) TriggerCameraShake(nosActive ? nosIgnitionShakeIntensity : backfireShakeIntensity);
    flame->speed = flameSpeed * Random::Range(0.85f, 1.25f);
}

void Torvex_Exhaust::Burn() {
    popping = flame->emits = true;
    flameTime += Time::Delta();
    currentFlashTime += Time::Delta();
    // Share of the nitro colour: 0.1 s of nitro with a transition of 0.25 s gives 0.4. A duration
    // of zero goes straight to 1 and avoids the division.
    const float boost = !wasNosActive ? 0 : nosColorTransitionDuration > 0 ? nosActiveTime / nosColorTransitionDuration : 1;
    const Color color = Lerp(flameColor, boostFlameColor, boost);
    flame->SetStartColor(color);
    if (!flameLight) return;
    const float flicker = 2 * Noise(static_cast<float>(Time::Now()) * flameLightFlickerFrequency, noiseOffset) - 1;
    // The curve is read by the share of the flash that has passed: 0.05 s into a flash of 0.2 s
    // reads it at 0.25. A duration of zero never enters that branch, so nothing is divided by it.
    // Later, a base of 0.3 with flicker 0.5 and strength 0.1 gives 0.35.
    const float level = currentFlashTime < flameLightFlashDuration
                            ? flameLightCurve.At(currentFlashTime / flameLightFlashDuration)
                            : flameLightBaseIntensity + flicker * flameLightFlicker;
    flameLight->color = color;
    flameLight->intensity = level * flameLightIntensityMultiplier;
    flameLight->SetEnabled(true);
}

// A dark light is switched off as well: a picture has room for only so many.
void Torvex_Exhaust::Extinguish() {
    // This runs on every frame without flames, so the emission is written only on the first of
    // them.
    if (std::exchange(popping, false)) flame->emits = false;
    wasNosActive = false;
    nosActiveTime = 0;
    flame->speed = flameSpeed;
    if (!flameLight) return;
    flameLight->intensity = 0;
    flameLight->SetEnabled(false);
}

void Torvex_Exhaust::UpdateLensFlare() {
    constexpr float kFullAt = 8, kDarkFromDegrees = 100;
    // The flare takes its strength from the flame light, so without that light it stays dark.
    const Ref<Camera> camera = flameLight && popping ? Camera::Main() : nullptr;
    if (!camera) {
        lensFlare->intensity = finalFlareBrightness = 0;
        return;
    }
    const Vector3 toCamera = camera->transform->Position() - transform->Position();
    const float angle = Angle(transform->Forward(), toCamera);
    // Weaker with distance and with the angle off the pipe's axis: at 4 m and 50 degrees this is 2
    // * 0.5 / 3, about 0.33. Past 100 degrees it turns negative, and the next line cuts it to
    // zero.
    const float seen = Approximately(angle, 0) ? 1 : kFullAt / toCamera.Length() * (1 - angle / kDarkFromDegrees) / 3;
    finalFlareBrightness = std::max(flareBrightness * seen, 0.f);
    lensFlare->intensity = finalFlareBrightness * flameLight->intensity;
}

void Torvex_Exhaust::TriggerCameraShake(float intensity) {
    const Ref<Torvex_SceneManager>& scene = TorvexSceneManager();
    // Only the car that the player is driving may shake the view; a rival's backfire leaves it
    // still.
    if (scene && scene->activePlayerCamera && scene->activePlayerVehicle == CarController())
        scene->activePlayerCamera->TriggerCollisionShake(intensity);
}
