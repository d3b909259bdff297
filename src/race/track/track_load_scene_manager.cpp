/*
 * Hands the scene loader two entries taken from the active race's track: first the scene
 * registered under its sceneName, then its additiveScene as a prefab.
 */
#include "race/track/track_load_scene_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/track.h"
#include "foundation/holders/global_constants_holder.h"

DESCRIBE(TrackLoadSceneManager) {}

void TrackLoadSceneManager::InitSceneNames() {
    // A track must have been chosen before this runs, as the reference is followed at once.
    const Track_SO& track = *ActiveRaceVariablesHolder_SO::Instance()->trackSo;
    sceneInfos.push_back(GlobalConstantsHolder_SO::Instance()->sceneNames.At(track.sceneName));
    sceneInfos.push_back({.SceneType = SceneType::PrefabAddressed, .PrefabScene = track.additiveScene});
}
