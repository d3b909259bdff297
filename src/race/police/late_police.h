#pragma once

#include "engine/objects/scene_object.h"

class AIDravikProxyController;
class ActiveCarDravikVariablesHolder_SO;
class AudioSource;
class CarDatabase_SO;
class CarInstantiateHelper;
class CarLightController;
class IPoliceChaseAgent;
class LodGroup;
class Renderer;

// A police car that joins a running race. Until then it hangs somewhere without physics, driver, picture or sound.
class LatePolice : public Object {
public:
    LatePolice(int index, Ref<ActiveCarDravikVariablesHolder_SO> variables) : index(index), variables(std::move(variables)) {}

    const int index;
    Ref<SceneObject> car;  // once it has loaded
    Ref<IPoliceChaseAgent> agent;
    bool placed = false;  // it is in the race

    void Instantiate(const Ref<CarDatabase_SO>& model, Transform& place);  // only the first time
    void Release();

    // Shows all that it has, so that nothing of it is drawn for the first time during the race.
    void PoseForWarm(Vector3 position, Quaternion rotation, float captureRadius, bool showsCaptureZone);
    void Park(const Transform& place);
    bool TryPlace(float leadDistance);  // m ahead of the player; false while there is no room

private:
    void Prepare(Ref<SceneObject> inactiveCar);
    void OnInstantiated(Ref<SceneObject> activeCar) { car = std::move(activeCar); }
    void Unpark();
    static void SetPhysicsActive(SceneObject& of, bool active);
    void SetSiren(bool on);

    Ref<ActiveCarDravikVariablesHolder_SO> variables;
    Ref<CarInstantiateHelper> instantiation;
    Ref<AIDravikProxyController> proxy;
    Ref<CarLightController> lights;
    bool parked = false;
    // What it has switched off, to switch on again
    List<Ref<Renderer>> hiddenRenderers;
    List<Ref<AudioSource>> mutedSources;
    List<Ref<LodGroup>> warmLods;
};
