// Small things that a hand-made scene can place.
#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class VirtualCamera;

class RaceSceneManagersLoader : public Component {
public:
    Ref<SceneObject> raceManagersPrefab;
    bool keepSingleInstance = true;  // one that is called "RaceManagers" and there already will do
    bool loadOnAwake = true;

    Ref<SceneObject> Load();  // empty, and a warning, without a template
    void Awake();

private:
    Ref<SceneObject> loaded;
};

// Cuts its camera to each car that is loaded.
class CamRigTargetSetter : public Component {
public:
    Ref<VirtualCamera> camRigCamera;  // left empty: the one beside it

    void OnEnable();
    void OnDisable();

private:
    void CarLoaded(Ref<Transform> car);

    Subscriptions subscriptions{this};
};

// Holds the game to 60 frames a second.
class LowRes : public Component {
public:
    void Start();
};

// Mark the objects of an ambulance run for whoever scripts one.
class AmbulanceHUD : public Component {};
struct AmbulanceMode {};

// Keeps its children out of the way of rays, and can draw checkpoints over the picture.
class SceneDrawCheckPoint : public Component {
public:
    static constexpr int kIgnoreRaysLayer = 2;

    List<Ref<Transform>> checkPoints;
    bool showGizmos = false;

    void Awake();
    void LateUpdate();
};
