/*
 * Turns a list of scene infos into a loaded level part and reports the outcome through the common
 * EventManager. InitAwake has the subclass fill the list, builds the controller from it and starts
 * Load, which waits a frame before it loads. The controller answers through OnAdditiveScenesLoaded
 * or OnAdditiveScenesFailed. An empty list counts as success and skips the controller.
 */
#include "foundation/scenes/additive_scene_loader.h"

#include "foundation/events/common.h"
#include "foundation/holders/global_constants_holder.h"

using namespace Quenbrel::Common;

DESCRIBE(AdditiveSceneLoader) {}
DESCRIBE(ListAdditiveSceneLoader) {
    FIELD(sceneNamesToLoad);
    FIELD(setActiveScene);
    FIELD(activeScene);
}

void AdditiveSceneLoader::InitAwake() {
    // Has to come first: the controller's constructor takes the list by value.
    InitSceneNames();
    controller = New<AdditiveSceneLoaderController>(sceneInfos, SpreadPrefabScenes());
    StartRoutine(Load());
}

Routine AdditiveSceneLoader::Load() {
    co_await NextFrame();
    if (sceneInfos.empty()) EventManager::AdditiveScenesLoaded();
    else LoadAdditiveScenes();
}

void AdditiveSceneLoader::LoadAdditiveScenes() {
    controller->LoadScenes(Bind<&AdditiveSceneLoader::OnAdditiveScenesLoaded>(this),
                           Bind<&AdditiveSceneLoader::OnAdditiveScenesFailed>(this));
}

void AdditiveSceneLoader::OnAdditiveScenesLoaded() { StartRoutine(TellLoaded()); }
void AdditiveSceneLoader::OnAdditiveScenesFailed(std::string part) { EventManager::AdditiveScenesFailed(part); }

Routine AdditiveSceneLoader::TellLoaded() {
    co_await NextFrame();
    EventManager::AdditiveScenesLoaded();
}

void AdditiveSceneLoader::UnloadAdditiveScenes(Handler<> unloaded) {
    if (controller) controller->UnloadScenes(std::move(unloaded));
}

void ListAdditiveSceneLoader::InitSceneNames() {
    for (SceneNames name : sceneNamesToLoad) sceneInfos.push_back(GlobalConstantsHolder_SO::Instance()->sceneNames.At(name));
}

void ListAdditiveSceneLoader::OnAdditiveScenesLoaded() {
    // The base only starts TellLoaded, which waits a frame, so the active scene is set below
    // before AdditiveScenesLoaded goes out.
    AdditiveSceneLoader::OnAdditiveScenesLoaded();
    if (!setActiveScene) return;
    const std::string& name = GlobalConstantsHolder_SO::Instance()->sceneNames.At(activeScene).SceneName;
    if (Ref<Scene> scene = Scenes::Find(name)) Scenes::SetActive(scene);
}
