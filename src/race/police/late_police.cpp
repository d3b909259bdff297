/*
 * Takes one police car from loading to its place in a running race. Instantiate starts the load,
 * and Prepare strips the car of driver and physics while it is inactive. PoseForWarm and Park may
 * follow, to show it once and then hide and mute it. TryPlace can be repeated until the agent
 * finds room; only then does the car get back what was switched off. Each step that switches
 * something off remembers what it changed, so that undoing it touches nothing else.
 */
#include "race/police/late_police.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "engine/audio/audio_source.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/lod_group.h"
#include "engine/render/renderer.h"
#include "presentation/lights/car_light_controller.h"
#include "race_ai/core/police_chase_agent.h"
#include "vehicle_bridge/physics/center_of_mass.h"
#include "vehicle_bridge/proxy/ai_proxy.h"

void LatePolice::Instantiate(const Ref<CarDatabase_SO>& model, Transform& place) {
    // Release clears this, so a released car could be made again.
    if (instantiation) return;
    const RaceType type = ActiveRaceVariablesHolder_SO::Instance()->PlayedRace->RaceType();
    instantiation = New<CarInstantiateHelper>(model, type, CarPlayerType::AI, &place, Bind<&LatePolice::OnInstantiated>(this),
                                              Bind<&LatePolice::Prepare>(this));
}

void LatePolice::Release() {
    if (instantiation) std::exchange(instantiation, nullptr)->ReleaseInstance();
    car = nullptr;
}

void LatePolice::Prepare(Ref<SceneObject> inactiveCar) {
    proxy = inactiveCar->GetInChildren<AIDravikProxyController>(true);
    proxy->MarkLatePolice();
    proxy->activeCarDravikVariablesHolderSo = variables;
    proxy->aiIndex = -1;
    lights = inactiveCar->GetInChildren<CarLightController>(true);
    agent = inactiveCar->GetInChildren<IPoliceChaseAgent>(true);
    // The driver stays off until TryPlace succeeds, or it would steer a car that is not in the
    // race.
    if (const auto driver = agent.As<Component>()) driver->SetEnabled(false);
    SetPhysicsActive(*inactiveCar, false);
}

void LatePolice::SetPhysicsActive(SceneObject& of, bool active) {
    for (const Ref<RigidBody>& body : of.GetAllInChildren<RigidBody>(true)) {
        // Kinematic and without gravity, the car hangs where it is put instead of falling from the
        // spawn point.
        body->SetKinematic(!active);
        body->SetUsesGravity(active);
        body->SetDetectsCollisions(active);
    }
}

void LatePolice::SetSiren(bool on) {
    if (lights && lights->sirenOn != on) lights->SetSiren(on);
}

void LatePolice::PoseForWarm(Vector3 position, Quaternion rotation, float captureRadius, bool showsCaptureZone) {
    if (!car) return;
    car->transform->SetPose(position, rotation);
    warmLods = car->GetAllInChildren<LodGroup>(true);
    // Groups that were off already are dropped from the list, so Park does not switch them on.
    std::erase_if(warmLods, [](const Ref<LodGroup>& group) { return !group->IsEnabled(); });
    for (const Ref<LodGroup>& group : warmLods) group->SetEnabled(false);
    if (lights) lights->SetCaptureZone(captureRadius, showsCaptureZone);
    SetSiren(true);
}

void LatePolice::Park(const Transform& place) {
    // The test of `placed` keeps a late end of the prewarm from pulling a car out of the race.
    if (!car || parked || placed) return;
    parked = true;
    for (const Ref<LodGroup>& group : std::exchange(warmLods, {})) group->SetEnabled(true);
    SetSiren(false);
    car->transform->SetPose(place.Position(), place.Rotation());
    // The exchange returns the old value, so only what was visible is noted: of 10 renderers with
    // 2 already off, 8 are listed and Unpark shows those 8.
    for (const Ref<Renderer>& renderer : car->GetAllInChildren<Renderer>(true))
        if (!std::exchange(renderer->forcedOff, true)) hiddenRenderers.push_back(renderer);
    for (const Ref<AudioSource>& source : car->GetAllInChildren<AudioSource>(true))
        if (!std::exchange(source->mute, true)) mutedSources.push_back(source);
}

// For a car that was never parked the lists are empty and this changes nothing. Entries are tested
// because their objects may have gone in the meantime.
void LatePolice::Unpark() {
    parked = false;
    for (const Ref<Renderer>& renderer : std::exchange(hiddenRenderers, {}))
        if (renderer) renderer->forcedOff = false;
    for (const Ref<AudioSource>& source : std::exchange(mutedSources, {}))
        if (source) source->mute = false;
}

// Needs `car` and `agent` to be set. Physics goes on before the agent tries, and off again if it
// fails, so that the car does not drop while it waits for the next try.
bool LatePolice::TryPlace(float leadDistance) {
    SetPhysicsActive(*car, true);
    try {
        placed = agent->TrySpawnNearPlayer(leadDistance);
    } catch (const std::exception& error) {
        // An exception leaves `placed` false and so counts as a lack of room; the caller will try
        // again.
        LogError(Format("The police car {0} cannot be placed: {1}", index, error.what()));
    }
    if (!placed) {
        SetPhysicsActive(*car, false);
        return false;
    }
    // Comes after the move, so the car is not seen or heard at its waiting place.
    Unpark();
    proxy->ActivateLatePolice();
    CarCenterOfMass::RefreshInertia(*car);
    if (const auto driver = agent.As<Component>()) driver->SetEnabled(true);
    SetSiren(true);
    return true;
}
