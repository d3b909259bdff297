/*
 * Shares a fixed number of engine voices among the nearest traffic cars that have a sound profile.
 * At each selection Update ranks the cars into nearest, then AssignVoices releases voices whose
 * cars dropped out and gives free ones to newcomers. A released voice fades first, so its
 * successor often has to wait; LateUpdate ticks the voices and assigns again as soon as one
 * reports itself free.
 */
#include "presentation/car_sound/traffic/traffic_engine_audio_manager.h"

#include "presentation/car_sound/traffic/traffic_engine_voice.h"
#include "traffic/car/traffic_car.h"
#include "traffic/car/traffic_engine_sound_profile.h"
#include "traffic/spawning/traffic_controller.h"

DESCRIBE(TrafficEngineAudioManager) {
    FIELD(maxLayersPerVoice);
    FIELD(keepBias);
    FIELD(dopplerLevel);
}

TrafficEngineAudioManager::TrafficEngineAudioManager() {
    voiceCount = 3;
    maxDistance = 70;
    sourceMinDistance = 1;
    sourceMaxDistance = 80;
    priority = 160;
}

void TrafficEngineAudioManager::Awake() {
    VoiceSettings settings = SourceSettings();
    settings.dopplerLevel = dopplerLevel;
    for (int i = 0; i < voiceCount; ++i) {
        voices.push_back(SceneObject::Make(Format("Traffic Engine Voice {0}", i), transform)->Add<TrafficEngineVoice>());
        voices.back()->Init(maxLayersPerVoice, settings);
    }
    // InsertNearest never changes this length, so there are at most as many candidates as voices.
    nearest.resize(voices.size());
}

void TrafficEngineAudioManager::Update() {
    if (!IsSelectionDue()) return;
    SelectNearest();
    AssignVoices();
}

void TrafficEngineAudioManager::LateUpdate() {
    bool oneIsFreed = false;
    // The operator does not short-circuit, so every voice is ticked even after one has become
    // free.
    for (const Ref<TrafficEngineVoice>& voice : voices) oneIsFreed |= voice->Tick(Time::Delta());
    // Uses the ranking of the last selection, so the waiting car need not sit out the rest of the
    // interval.
    if (oneIsFreed && trafficController) AssignVoices();
}

void TrafficEngineAudioManager::OnDisable() {
    for (const Ref<TrafficEngineVoice>& voice : voices)
        if (voice) voice->ReleaseImmediate();
}

void TrafficEngineAudioManager::SelectNearest() {
    std::ranges::fill(nearest, Candidate{});
    for (const Ref<TrafficCar>& car : trafficController->ActiveTrafficCars()) {
        if (!IsInReach(car) || !car->EngineSoundProfile()) continue;
        const TrafficEngineVoice* voice = VoiceOf(car);
        // With the default bias a voiced car at 50 m scores 2500 * 0.7 = 1750, so a car without a
        // voice must come within about 42 m to rank ahead of it. A voice that is fading out gives
        // no such advantage.
        InsertNearest({car, car->PlayerDistanceSqr() * (voice && !voice->IsReleasing() ? keepBias : 1)});
    }
}

void TrafficEngineAudioManager::InsertNearest(const Candidate& candidate) {
    // Empty places score infinity and so stay at the end. Putting 225 into 100, 400, infinity
    // gives 100, 225, 400, and what stood last drops out.
    const auto place = std::ranges::upper_bound(nearest, candidate.score, {}, &Candidate::score);
    if (place == nearest.end()) return;
    std::move_backward(place, nearest.end() - 1, nearest.end());
    *place = candidate;
}

void TrafficEngineAudioManager::AssignVoices() {
    for (const Ref<TrafficEngineVoice>& voice : voices)
        if (std::ranges::find(nearest, voice->Car(), &Candidate::car) == nearest.end()) voice->Release();
    for (const Candidate& candidate : nearest) {
        // Skips empty places, and cars that have gone since the ranking was made.
        if (!IsOnTheRoad(candidate.car)) continue;
        if (TrafficEngineVoice* own = VoiceOf(candidate.car)) {
            // Takes back a release if the car returns to the ranking before its voice has faded.
            own->Keep();
            continue;
        }
        const auto free = std::ranges::find_if(voices, [](const Ref<TrafficEngineVoice>& voice) { return voice->IsFree(); });
        if (free == voices.end()) return;
        (*free)->Assign(candidate.car);
    }
}

TrafficEngineVoice* TrafficEngineAudioManager::VoiceOf(const Ref<TrafficCar>& car) const {
    for (const Ref<TrafficEngineVoice>& voice : voices)
        if (voice->Car() == car) return voice.Get();
    return nullptr;
}
