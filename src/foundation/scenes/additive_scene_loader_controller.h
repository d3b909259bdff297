#pragma once

#include "foundation/helpers/addressed_load.h"
#include "foundation/scenes/scene_info.h"

// Loads the parts that a level is made of beside its own scene: scenes, and templates in their place. Once each way.
class AdditiveSceneLoaderController : public Object {
public:
    using Spawn = AddressedInstantiateHelper::Spawn;
    // How templates appear where they are spread over frames, and the milliseconds that they may take of each.
    static inline Spawn PrefabSceneSpawn = Spawn::Sliced;
    static inline float PrefabSceneSliceMs = 50;
    static inline bool UseRuntimePrefabScenes = true;

    // A template that stands in for a scene is there; the late one comes beside it.
    [[clang::no_destroy]] static inline constinit Event<SceneNames, Ref<SceneObject>> OnAddressedPrefabSceneLoaded,
        OnLatePrefabSceneLoaded;

    AdditiveSceneLoaderController(List<SceneInfo> scenes, bool spreadPrefabScenes)
        : sceneInfos(std::move(scenes)), spreadPrefabScenes(spreadPrefabScenes) {}
    List<SceneInfo> sceneInfos;

    // Calls back when all of them are there. When one cannot be loaded, it calls `failed` instead, once and with its name; the
    // others still come, until UnloadScenes.
    void LoadScenes(Handler<> loaded, Handler<std::string> failed = {});
    void UnloadScenes(Handler<> unloaded = {});  // also what is still on its way

private:
    void LoadPrefabScene(const SceneInfo& scene);
    void LoadPrefab(const std::string& address, SceneNames scene, Event<SceneNames, Ref<SceneObject>>& event);
    void LoadScene(const std::string& name);
    void OnSceneLoaded(SceneLoad& load);
    void CountLoad();
    void Fail(const std::string& name);

    Handler<> onLoaded;
    Handler<std::string> onFailed;
    int expectedLoads = 0, sceneLoadCount = 0;
    List<Ref<SceneLoad>> sceneLoads;
    List<Ref<AddressedInstantiateHelper>> addressedInstantiateHelpers;
    bool spreadPrefabScenes;
    bool isUnloaded = false, isUnloadFinished = false;
    List<Handler<>> unloadCallbacks;
};
