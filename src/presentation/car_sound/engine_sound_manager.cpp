/*
 * Collects the engine sources of cars as they spawn and, in the late update, switches on the
 * nearest to the main camera and the others off. This happens only while there are more engines
 * than maxAudioSource and a main camera exists.
 */
#include "presentation/car_sound/engine_sound_manager.h"

#include "engine/audio/audio_source.h"
#include "engine/render/camera.h"
#include "race/core/hubs.h"
#include "vehicle_bridge/proxy/dravik_proxy.h"

DESCRIBE(EngineSoundManager) {}

void EngineSoundManager::OnEnableInit() {
    subscriptions.Add(CarHub::OnProxyCarSpawned, Bind<&EngineSoundManager::OnCarSpawned>(this));
    subscriptions.Add(CarHub::OnLatePoliceCarSpawned, Bind<&EngineSoundManager::OnCarSpawned>(this));
    subscriptions.Add(CarHub::OnAllCarsInRaceDestroyed, Bind<&EngineSoundManager::OnAllCarsInRaceDestroyed>(this));
}

void EngineSoundManager::OnDisableInit() {
    subscriptions.Clear();
    audioSources.clear();
}

void EngineSoundManager::OnCarSpawned(Ref<IDravikProxy> car) {
    if (const Ref<AudioSource> engine = car.As<Component>()->Get<AudioSource>()) audioSources.push_back(engine);
}

void EngineSoundManager::LateUpdateInit(float) {
    // Sources that are gone must be dropped first, since the sorting reads each one's transform.
    std::erase(audioSources, nullptr);
    const Ref<Camera> listener = audioSources.size() > maxAudioSource ? Camera::Main() : nullptr;
    if (!listener) return;
    const auto distance = [from = listener->transform->Position()](const Ref<AudioSource>& engine) {
        return (engine->transform->Position() - from).LengthSquared();
    };
    // Only the first three places need to be in order. The size test above keeps the middle
    // iterator within the list, and squared distances sort just as plain ones do.
    std::ranges::partial_sort(audioSources, audioSources.begin() + maxAudioSource, {}, distance);
    for (size_t i = 0; i < audioSources.size(); ++i) audioSources[i]->SetEnabled(i < maxAudioSource);
}
