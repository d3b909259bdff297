/*
 * Gives access to the one asset of constants and tells by name whether a scene is the race or the
 * main menu.
 */
#include "foundation/holders/global_constants_holder.h"

#include "engine/audio/audio_mixer.h"
#include "foundation/holders/player_level.h"
#include "foundation/save/saveable.h"

DESCRIBE_ENUM(SceneType, Default, Addressed, PrefabAddressed);
DESCRIBE(SceneInfo) {
    FIELD(SceneNameEnum);
    FIELD(SceneName);
    FIELD(SceneType);
    FIELD(PrefabScene);
    FIELD(RuntimePrefabScene);
    FIELD(LatePrefabScene);
}
DESCRIBE(GlobalConstantsHolder_SO) {
    FIELD(sceneNames);
    FIELD(cartItemsDict);
    FIELD(playerLevelConstants);
    FIELD(audioMixer);
    FIELD(carEngineAudioMixer);
}

// The static questions below go through here too, so they need no holder from their caller.
const Ref<GlobalConstantsHolder_SO>& GlobalConstantsHolder_SO::Instance() {
    return OnlyAsset<GlobalConstantsHolder_SO>("GlobalConstantsHolder_SO");
}

bool GlobalConstantsHolder_SO::IsRaceScene(std::string_view sceneName) {
    // The whole name has to match, upper and lower case included; a path around it would not.
    return Instance()->sceneNames.At(SceneNames::Racing_Base).SceneName == sceneName;
}
bool GlobalConstantsHolder_SO::IsMainMenuScene(std::string_view sceneName) {
    return Instance()->sceneNames.At(SceneNames::Main_Menu).SceneName == sceneName;
}
