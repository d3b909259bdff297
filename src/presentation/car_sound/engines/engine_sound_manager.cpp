/*
 * Gathers the engine sounds of a race's cars and, once there are more than three, leaves only the
 * three nearest to the main camera switched on. Hub events drive it: the spawn event fills the
 * list of sources, a late police car has it rebuilt, and the end of the race or disabling sets a
 * flag that stops the work. Each late update then measures, partly sorts and switches.
 */
#include "presentation/car_sound/engines/engine_sound_manager.h"

#include "engine/audio/audio_source.h"
#include "engine/render/camera.h"
#include "foundation/events/hubs.h"
#include "race/core/car_race_position_calculator.h"
#include "race/core/reference_manager_racing_system.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(EngineSoundManager) {}

void EngineSoundManager::InitAwake() {
    if (const Ref<Camera> camera = Camera::Main()) listenerTransform = camera->transform;
}

void EngineSoundManager::OnEnableInit() {
    subscriptions.Add(CarHub::OnAllCarsInRaceAreSpawned, Bind<&EngineSoundManager::OnAllSpawned>(this));
    subscriptions.Add(CarHub::OnLatePoliceCarSpawned, Bind<&EngineSoundManager::OnLatePoliceCarSpawned>(this));
    subscriptions.Add(CarHub::OnAllCarsInRaceDestroyed, Bind<&EngineSoundManager::OnAllCarsInRaceDestroyed>(this));
}

void EngineSoundManager::OnDisableInit() {
    subscriptions.Clear();
    finished = true;
}

void EngineSoundManager::OnAllSpawned() {
    allSpawned = true;
    if (!listenerTransform) InitAwake();  // the camera woke after the race's managers
    audioSources.clear();
    for (const auto& racer : ReferenceManager_RacingSystem::Instance()->carRacePositionCalculator->AllPositions())
        Add(racer->carTransform);
    for (const Ref<Transform>& car : lateCars) Add(car);
    distances.resize(audioSources.size());
}

// A ghost has no engine, and takes nobody's place.
void EngineSoundManager::Add(const Ref<Transform>& car) {
    if (!car) return;
    const auto proxy = car->Get<CarComponentController>()->GetCarComponent<DravikProxyControllerBase>();
    if (const Ref<AudioSource> engine = proxy->Get<AudioSource>()) audioSources.push_back(engine);
}

void EngineSoundManager::OnLatePoliceCarSpawned(Ref<IDravikProxy> car) {
    // Kept even when the race's own cars are not there yet, as OnAllSpawned adds them from this
    // list. It starts from an empty list of sources, so a rebuild does not double the earlier
    // ones.
    lateCars.push_back(car->carTransform());
    if (allSpawned) OnAllSpawned();
}

void EngineSoundManager::LateUpdateInit(float) {
    if (finished || audioSources.size() <= maxAudioSource || !listenerTransform) return;
    const Vector3 ear = listenerTransform->Position();
    for (int i = 0; i < audioSources.Count(); ++i) {
        const AudioSource* engine = audioSources[i].Get();
        // Squared distances give the same order without a root. A source that is gone counts as
        // infinitely far, so it takes no place from a live one.
        distances[i] = {engine ? (engine->transform->Position() - ear).LengthSquared() : INFINITY, i};
    }
    MoveNearestToFront(distances);
    for (size_t slot = 0; slot < distances.size(); ++slot)
        if (const Ref<AudioSource>& engine = audioSources[distances[slot].index]) engine->SetEnabled(slot < maxAudioSource);
}

void EngineSoundManager::MoveNearestToFront(std::span<DistanceWithIndex> distances) {
    // A selection sort that stops after three slots, since the order of the rest does not matter.
    // Squared distances 50, 4, 30, 9 become 4, 9, 30, 50, so car 0 falls silent.
    for (size_t slot = 0; slot < std::min(maxAudioSource, distances.size()); ++slot)
        std::swap(distances[slot], *std::ranges::min_element(distances.subspan(slot), {}, &DistanceWithIndex::dist));
}
