/*
 * Lends a small set of voices, each a skid loop and a horn on one object, to crashed traffic cars
 * near the player. Update hands free voices to cars that slide or are pushed, and LateUpdate then
 * moves, mixes and frees them, so a voice given out in this frame is ticked in it too. A voice
 * whose car is null is free, and Free is the one way back to that state.
 */
#include "presentation/car_sound/traffic/traffic_crash_audio_manager.h"

#include "engine/math/random.h"
#include "traffic/car/traffic_car.h"
#include "traffic/spawning/traffic_controller.h"

DESCRIBE(TrafficCrashAudioManager) {
    FIELD(skidClip).MayBeEmpty();
    FIELD(skidStartSlip);
    FIELD(skidStopSlip);
    FIELD(skidFullSlip);
    FIELD(skidMinVolume);
    FIELD(skidVolume);
    FIELD(skidPitchRange);
    FIELD(skidFadeInTime);
    FIELD(skidFadeOutTime);
    FIELD(hornClip).MayBeEmpty();
    FIELD(hornVolume);
    FIELD(hornProbability);
    FIELD(hornFirstDelay);
    FIELD(hornInterval);
}

TrafficCrashAudioManager::TrafficCrashAudioManager() {
    voiceCount = 2;
    maxDistance = 60;
    sourceMinDistance = 2;
    sourceMaxDistance = 60;
}

void TrafficCrashAudioManager::Awake() {
    for (int i = 0; i < voiceCount; ++i) {
        Voice& voice = voices.emplace_back();
        voice.skid = MakeVoice(Format("Traffic Crash Voice {0}", i), transform, SourceSettings());
        // The horn sits on the skid's object, so moving the skid's transform carries both.
        voice.horn = AddVoice(*voice.skid->object, SourceSettings());
        // The shared settings describe a silent loop, while the horn plays single shots at full
        // source volume.
        voice.horn->loop = false;
        voice.horn->volume = 1;
    }
}

void TrafficCrashAudioManager::Update() {
    if (!IsSelectionDue()) return;
    for (const Ref<TrafficCar>& car : trafficController->ActiveTrafficCars()) {
        if (!NeedsVoice(car)) continue;
        const auto free = std::ranges::find_if(voices, [](const Voice& voice) { return !voice.car; });
        // A car that already has a voice is not robbed of it; the others wait for a later
        // selection.
        if (free == voices.end()) return;
        Assign(*free, car);
    }
}

void TrafficCrashAudioManager::LateUpdate() {
    for (Voice& voice : voices) TickVoice(voice, Time::Delta());
}

void TrafficCrashAudioManager::OnDisable() { std::ranges::for_each(voices, &Free); }

bool TrafficCrashAudioManager::NeedsVoice(const Ref<TrafficCar>& car) const {
    if (!IsInReach(car) || !car->IsPhysicallySimulated()) return false;
    if (car->CrashLateralSlip() < skidStartSlip && !car->IsBeingDraggedByPlayer()) return false;
    return std::ranges::find(voices, car, &Voice::car) == voices.end();
}

void TrafficCrashAudioManager::Assign(Voice& voice, const Ref<TrafficCar>& car) const {
    Free(voice);
    voice.car = car;
    // Drawn once for each assignment, so a driver who stays silent does so for as long as the
    // voice is his.
    voice.hornAllowed = Random::Chance(hornProbability);
    voice.skid->transform->SetPosition(car->AudioAnchor()->Position());
    voice.skid->SetClip(skidClip);
    voice.skid->pitch = Random::Range(skidPitchRange.x, skidPitchRange.y);
}

void TrafficCrashAudioManager::TickVoice(Voice& voice, float deltaTime) const {
    if (!IsOnTheRoad(voice.car)) return Free(voice);
    const TrafficCar& car = *voice.car;
    const bool pushed = car.IsBeingDraggedByPlayer();
    voice.skid->transform->SetPosition(car.AudioAnchor()->Position());
    // A car that is no longer simulated counts as not sliding, so its cry fades out instead of
    // breaking off.
    TickSkid(voice, car.IsPhysicallySimulated() ? car.CrashLateralSlip() : 0, deltaTime);
    TickHorn(voice, pushed, deltaTime);
    // The voice is held until both sounds have ended. skidActive covers a frame in which no time
    // passes: the volume is then still 0 and the source stopped, though the slide has begun.
    if (!voice.skid->IsPlaying() && !pushed && !voice.horn->IsPlaying() && !voice.skidActive) Free(voice);
}

void TrafficCrashAudioManager::TickSkid(Voice& voice, float slip, float deltaTime) const {
    AudioSource& skid = *voice.skid;
    // Two thresholds keep the cry from flickering: by default a slip of 1.5 sustains it but does
    // not start it.
    voice.skidActive = slip >= (voice.skidActive ? skidStopSlip : skidStartSlip);
    // With the defaults a slip of 5 lies halfway from 2 to 8, which gives 0.35 + 0.5 * 0.65 =
    // 0.675.
    const float target = voice.skidActive ? skidVolume * Remap(slip, skidStartSlip, skidFullSlip, skidMinVolume, 1) : 0;
    // The lower bound keeps a fade time of 0 from dividing by zero below.
    const float fadeTime = std::max(target > skid.volume ? skidFadeInTime : skidFadeOutTime, 0.01f);
    skid.volume = MoveTowards(skid.volume, target, deltaTime / fadeTime);
    if (skid.volume <= 0.001f) skid.Stop();
    else if (!skid.IsPlaying()) PlayFromAnywhere(skid);
}

void TrafficCrashAudioManager::TickHorn(Voice& voice, bool pushed, float deltaTime) const {
    // Dropping the timer makes the next push begin with a first delay again, not with what was
    // left of an interval.
    if (!pushed || !voice.hornAllowed) return voice.hornTimer.reset();
    if (!voice.hornTimer) voice.hornTimer = Random::Range(hornFirstDelay.x, hornFirstDelay.y);
    if ((*voice.hornTimer -= deltaTime) > 0) return;
    // Drawn anew even if the last honk is still sounding; that turn is then skipped.
    voice.hornTimer = Random::Range(hornInterval.x, hornInterval.y);
    if (!voice.horn->IsPlaying()) voice.horn->PlayOneShot(hornClip, hornVolume);
}

void TrafficCrashAudioManager::Free(Voice& voice) {
    // Everything but the two sources falls back to its default, so a new field of Voice is reset
    // here without further code.
    voice = {.skid = voice.skid, .horn = voice.horn};
    if (!voice.skid) return;
    voice.skid->Stop();
    voice.skid->volume = 0;
    voice.horn->Stop();
}
