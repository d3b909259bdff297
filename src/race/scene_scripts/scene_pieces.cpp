/*
 * Small independent helpers for hand-made scenes: one brings in the race managers, one points a
 * camera at a newly loaded car, one sets the frame rate and one handles checkpoint objects. The
 * camera helper is driven by the CarLoaded event, the others by their component callbacks.
 */
#include "race/scene_scripts/scene_pieces.h"

#include "engine/camera/virtual_camera.h"
#include "engine/render/debug_lines.h"
#include "race/scene_scripts/scene_script_events.h"

DESCRIBE(RaceSceneManagersLoader) {
    FIELD(raceManagersPrefab).MayBeEmpty();
    FIELD(keepSingleInstance);
    FIELD(loadOnAwake);
    Operation("Load", &RaceSceneManagersLoader::Load);
}
DESCRIBE(CamRigTargetSetter) { FIELD(camRigCamera).MayBeEmpty(); }
DESCRIBE(LowRes) {}
DESCRIBE(AmbulanceHUD) {}
DESCRIBE(SceneDrawCheckPoint) {
    FIELD(checkPoints);
    FIELD(showGizmos);
}

void RaceSceneManagersLoader::Awake() {
    if (loadOnAwake) Load();
}

Ref<SceneObject> RaceSceneManagersLoader::Load() {
    // Looked up by a fixed name, so an instance placed by hand or loaded earlier is used again
    // instead of cloning a second one.
    if (const Ref<SceneObject> existing = keepSingleInstance ? Scenes::FindObject("RaceManagers") : nullptr)
        return loaded = existing;
    if (!raceManagersPrefab) {
        LogWarning("RaceSceneManagersLoader: RaceManagers prefab atanmamis.");
        return {};
    }
    loaded = Clone(raceManagersPrefab);
    // Takes the template's exact name, so with a template called "RaceManagers" the lookup above
    // finds this clone next time.
    loaded->name = raceManagersPrefab->name;
    return loaded;
}

void CamRigTargetSetter::OnEnable() {
    if (!camRigCamera) camRigCamera = Get<VirtualCamera>();
    subscriptions.Add(SceneScripts::EventManager::OnCarLoaded, Bind<&CamRigTargetSetter::CarLoaded>(this));
}

void CamRigTargetSetter::OnDisable() { subscriptions.Clear(); }

void CamRigTargetSetter::CarLoaded(Ref<Transform> car) {
    camRigCamera->follow = camRigCamera->lookAt = car;
    // Tells the camera to forget where it was, so it jumps to the new car instead of gliding over
    // from the old one.
    camRigCamera->previousStateIsValid = false;
}

void LowRes::Start() { Time::SetTargetFrameRate(60); }

void SceneDrawCheckPoint::Awake() {
    for (Transform* child : transform->Children()) child->object->layer = kIgnoreRaysLayer;
}

void SceneDrawCheckPoint::LateUpdate() {
    if (!showGizmos) return;
    // In the checkpoint's own space: a flat box 12 wide, 0.05 high and 1 deep. The size is halved
    // into extents, and the centre at 0.5 makes it reach from 0 to 1 along z.
    for (const Ref<Transform>& checkPoint : checkPoints)
        DebugLines::Box({{0, 0, 0.5f}, Vector3{12, 0.05f, 1} / 2}, {1, 0, 0, 0.5f}, 0, checkPoint->World());
}
