/*
 * Copies the active scene's name and kind into the shared global variables, once at the start and
 * again when another scene takes the old one's place. The holders fetched in InitAwake must be
 * there before any scene is dealt with. The flags are written before the base name is looked up,
 * because that lookup branches on IsRaceScene.
 */
#include "app/managers/active_scene_controller.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/track.h"
#include "cars/paint/car_paint_presets.h"
#include "engine/core/log.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"

DESCRIBE(ActiveSceneController) {}

void ActiveSceneController::InitAwake() {
    globalVariables = GlobalVariablesHolder_SO::Instance();
    globalConstants = GlobalConstantsHolder_SO::Instance();
    if (Ref<Scene> active = Scenes::Active()) DealWithActiveScene(active->name);
}

void ActiveSceneController::OnEnableInit() {
    subscriptions.Add(Scenes::OnActiveChanged, Bind<&ActiveSceneController::OnActiveSceneChanged>(this));
}
void ActiveSceneController::OnDisableInit() { subscriptions.Clear(); }

// While the old scene stays, the new one only helps out.
void ActiveSceneController::OnActiveSceneChanged(const Ref<Scene>& old, const Ref<Scene>& now) {
    if (!now || (old && old->IsLoaded())) return;
    try {
        DealWithActiveScene(now->name);
    } catch (const std::exception& error) {  // the scene comes all the same
        LogError("The scene " + now->name + ": " + error.what());
    }
}

void ActiveSceneController::DealWithActiveScene(const std::string& sceneName) {
    globalVariables->IsMainMenuScene = GlobalConstantsHolder_SO::IsMainMenuScene(sceneName);
    globalVariables->CurrentSceneName = sceneName;
    globalVariables->IsRaceScene = GlobalConstantsHolder_SO::IsRaceScene(sceneName);
    // Passed on for menu scenes as well, so that leaving a race hands over false again.
    CarPaintPresets::ApplyCoatF0Extra(globalVariables->IsRaceScene);
    SetSceneBaseNameEnum(sceneName);
}

void ActiveSceneController::SetSceneBaseNameEnum(const std::string& sceneName) {
    // A race scene takes its base name from the chosen track, so trackSo must be set before that
    // scene becomes active.
    if (globalVariables->IsRaceScene) {
        globalVariables->CurrentSceneBaseNameEnum = ActiveRaceVariablesHolder_SO::Instance()->trackSo->sceneName;
        return;
    }
    for (const auto& [key, info] : globalConstants->sceneNames)
        if (info.SceneName == sceneName) {
            globalVariables->CurrentSceneBaseNameEnum = key;
            return;
        }
    // The name and both flags are already written by now; only the base name keeps its former
    // value.
    throw std::logic_error("THIS IS IS NOT IN globalConstants.SceneNamesDict");
}
