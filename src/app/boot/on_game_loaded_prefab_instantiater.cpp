/*
 * Makes the objects that outlive scenes, one a frame, and takes them down again for a new start or
 * for the end of the program. Both ways down first unload the scenes, then destroy the objects; a
 * reload afterwards loads the splash scene, an exit quits the loop. The list of made objects is
 * shared by all of these routines.
 */
#include "app/boot/on_game_loaded_prefab_instantiater.h"

#include "app/boot/manager_calls.h"
#include "engine/app/loop.h"
#include "engine/objects/scene.h"
#include "engine/render/camera.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"

using Persistent = OnGameLoadedPrefabInstantiater;

DESCRIBE(OnGameLoadedPrefabInstantiater) { FIELD(list); }

namespace {

// Not destroyed at the program's end, so no reference is released after the engine itself has
// gone.
[[clang::no_destroy]] List<Ref<SceneObject>> sceneObjects;

Routine UnloadAllScenes() {
    // One scene that stays while the others go; the loop below passes over it.
    const Ref<Scene> dummy = Scenes::Create("Dummy");
    Scenes::SetActive(dummy);
    Ref<Camera> camera = SceneObject::Make("Camera")->Add<Camera>();  // black, while there is nothing to see
    camera->clear = ClearMode::Color;
    // Goes from the last to the first, because an unload may shorten the list and would shift the
    // scenes behind it.
    for (int i = Scenes::Count() - 1; i >= 0; --i) {
        if (Scenes::At(i) == dummy) continue;
        Scenes::Unload(Scenes::At(i));
        co_await NextFrame();
    }
}

Routine EndObjects() {
    co_await NextFrame();
    co_await NextFrame();
    // The list is emptied before the first object is destroyed, so Objects() does not hand out
    // dying ones. Entries that have ended already are skipped.
    for (const Ref<SceneObject>& object : std::exchange(sceneObjects, {}))
        if (object) DestroyNow(object);
    co_await NextFrame();
    co_await NextFrame();
}

}  // namespace

const List<Ref<SceneObject>>& Persistent::Objects() { return sceneObjects; }

Routine Persistent::InstantiatePrefabs() {
    const Ref<Persistent> templates = Assets::Load<Persistent>("OnGameLoadedPrefabInstantiater");
    sceneObjects.clear();
    for (const Ref<SceneObject>& original : templates->list) {
        const Ref<SceneObject> object = Clone(original);
        sceneObjects.push_back(object);
        Scenes::KeepAcrossScenes(*object);
        co_await NextFrame();
    }
}

Routine Persistent::ReloadAllPrefabs(Handler<> onUnloaded) {
    co_await UnloadAllScenes();
    // Switches off the objects made last first, and all of them before any is destroyed, so what
    // they do on being disabled can still reach the others.
    for (size_t i = sceneObjects.size(); i-- > 0;)
        if (sceneObjects[i]) sceneObjects[i]->SetActive(false);
    co_await EndObjects();
    // Runs when the old scenes and objects are gone and the new start has not begun. An empty
    // handler is skipped, and an error does not stop the reload.
    if (onUnloaded != Handler<>()) StartStep("What was to be done before the new start", onUnloaded);

    const auto& variables = GlobalVariablesHolder_SO::Instance();
    const auto& scenes = GlobalConstantsHolder_SO::Instance()->sceneNames;
    variables->CurrentSceneName = scenes.At(SceneNames::SplashScreen).SceneName;
    variables->SecondSceneName = scenes.At(SceneNames::Main_Menu).SceneName;
    co_await *Scenes::Load(variables->CurrentSceneName);
}

// Takes several frames: one for each scene unloaded and four in EndObjects, so six with two
// scenes, before the loop is told to quit.
Routine Persistent::Exit() {
    co_await UnloadAllScenes();
    co_await EndObjects();
    Loop::Quit();
}
