/*
 * Starts the parts of a level, counts those that arrive and takes them down again. LoadScenes
 * sends an info either to LoadPrefabScene or to LoadScene; arrivals end in CountLoad, which
 * reports at the full total, and failures in Fail. UnloadScenes works from the two lists that
 * these paths filled, and its isUnloaded flag also reaches scenes that finish later.
 */
#include "foundation/scenes/additive_scene_loader_controller.h"

#include "engine/core/log.h"

void AdditiveSceneLoaderController::LoadScenes(Handler<> loaded, Handler<std::string> failed) {
    onLoaded = std::move(loaded);
    onFailed = std::move(failed);
    // Set before the loop, so that a part that finishes at once is not measured against a total of
    // 0.
    expectedLoads = sceneInfos.Count();
    for (const SceneInfo& scene : List<SceneInfo>(sceneInfos)) {
        if (scene.SceneType == SceneType::PrefabAddressed) LoadPrefabScene(scene);
        else LoadScene(scene.SceneName);
    }
}

void AdditiveSceneLoaderController::LoadPrefabScene(const SceneInfo& scene) {
    const bool isRuntime = UseRuntimePrefabScenes && !scene.RuntimePrefabScene.empty();
    if (isRuntime && !scene.LatePrefabScene.empty()) {
        // Raised before either template starts. One info with a late template makes the total 2,
        // so the first to arrive cannot complete the load alone.
        ++expectedLoads;
        LoadPrefab(scene.LatePrefabScene, scene.SceneNameEnum, OnLatePrefabSceneLoaded);
    }
    LoadPrefab(isRuntime ? scene.RuntimePrefabScene : scene.PrefabScene, scene.SceneNameEnum, OnAddressedPrefabSceneLoaded);
}

void AdditiveSceneLoaderController::LoadPrefab(const std::string& address, SceneNames scene,
                                               Event<SceneNames, Ref<SceneObject>>& event) {
    const Ref<Object> self = this;
    addressedInstantiateHelpers.push_back(
        AddressedInstantiateHelper::Begin(address, nullptr,
                                          {self,
                                           [this, scene, &event](const Ref<SceneObject>& object) {
                                               // Listeners get the object before it is counted, so
                                               // they have heard of the last one when onLoaded
                                               // runs.
                                               event(scene, object);
                                               CountLoad();
                                           }},
                                          spreadPrefabScenes ? PrefabSceneSpawn : Spawn::AssetSystem, PrefabSceneSliceMs,
                                          {self, [this, address] { Fail(address); }}));
}

void AdditiveSceneLoaderController::LoadScene(const std::string& name) {
    Ref<SceneLoad> load = AddressedLoadWrapper::LoadSceneAsync(name, SceneMode::Additive);
    // A failed scene is not counted, so the count stays below expectedLoads and onLoaded is not
    // called.
    if (load->HasFailed()) return Fail(name);
    sceneLoads.push_back(load);
    load->OnDone += Bind<&AdditiveSceneLoaderController::OnSceneLoaded>(this);
}

void AdditiveSceneLoaderController::OnSceneLoaded(SceneLoad& load) {
    // UnloadScenes passes over loads that are not done yet; they are unloaded here when they
    // arrive.
    if (isUnloaded) Scenes::Unload(load.scene);
    else CountLoad();
}

void AdditiveSceneLoaderController::CountLoad() {
    if (++sceneLoadCount == expectedLoads && onLoaded != Handler<>()) onLoaded();
}

void AdditiveSceneLoaderController::Fail(const std::string& name) {
    LogError("A part of the level cannot be loaded: " + name);
    // Emptied before the call, so a second failure is logged but not told.
    if (const auto tell = std::exchange(onFailed, {}); tell != Handler<std::string>()) tell(name);
}

void AdditiveSceneLoaderController::UnloadScenes(Handler<> unloaded) {
    if (unloaded != Handler<>()) unloadCallbacks.push_back(std::move(unloaded));
    // Only the first call unloads. A call made from within it just queues its callback, which the
    // first call runs at the end.
    if (!std::exchange(isUnloaded, true)) {
        for (const Ref<SceneLoad>& load : sceneLoads)
            if (load->IsDone()) Scenes::Unload(load->scene);
        for (const Ref<AddressedInstantiateHelper>& helper : std::exchange(addressedInstantiateHelpers, {}))
            helper->ReleaseInstance();
        isUnloadFinished = true;
    }
    if (!isUnloadFinished) return;  // something that ends with a scene asks again
    for (const Handler<>& callback : std::exchange(unloadCallbacks, {})) callback();
}
