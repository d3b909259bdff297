#include "foundation/holders/global_constants_holder.h"

#include "engine/audio/audio_mixer.h"
#include "foundation/holders/player_level.h"
#include "foundation/save/saveable.h"

DESCRIBE_ENUM(SceneType, Default, Addressed, PrefabAddressed);
DESCRIBE(SceneInfo) {
    Field("SceneNameEnum", &SceneInfo::SceneNameEnum);
    Field("SceneName", &SceneInfo::SceneName);
    Field("SceneType", &SceneInfo::SceneType);
    Field("PrefabScene", &SceneInfo::PrefabScene);
    Field("RuntimePrefabScene", &SceneInfo::RuntimePrefabScene);
    Field("LatePrefabScene", &SceneInfo::LatePrefabScene);
}
DESCRIBE(GlobalConstantsHolder_SO) {
    Field("sceneNames", &GlobalConstantsHolder_SO::sceneNames);
    Field("cartItemsDict", &GlobalConstantsHolder_SO::cartItemsDict);
    Field("playerLevelConstants", &GlobalConstantsHolder_SO::playerLevelConstants);
    Field("audioMixer", &GlobalConstantsHolder_SO::audioMixer);
    Field("carEngineAudioMixer", &GlobalConstantsHolder_SO::carEngineAudioMixer);
}

const Ref<GlobalConstantsHolder_SO>& GlobalConstantsHolder_SO::Instance() {
    return OnlyAsset<GlobalConstantsHolder_SO>("GlobalConstantsHolder_SO");
}

bool GlobalConstantsHolder_SO::IsRaceScene(std::string_view sceneName) {
    return Instance()->sceneNames.At(SceneNames::Racing_Base).SceneName == sceneName;
}
bool GlobalConstantsHolder_SO::IsMainMenuScene(std::string_view sceneName) {
    return Instance()->sceneNames.At(SceneNames::Main_Menu).SceneName == sceneName;
}
