#pragma once

#include "foundation/holders/ui_elements_constants_holder.h"
#include "foundation/scenes/scene_info.h"

class AudioMixer;
class AudioMixerGroup;
class PlayerLevelConstants_SO;

// What never changes and everybody asks for: above all, where the game's scenes are.
class GlobalConstantsHolder_SO : public DataAsset {
public:
    static const Ref<GlobalConstantsHolder_SO>& Instance();

    OrderedMap<SceneNames, SceneInfo> sceneNames;
    OrderedMap<CustomizationType, CustomizationItemInfo> cartItemsDict;
    Ref<PlayerLevelConstants_SO> playerLevelConstants;
    Ref<::AudioMixer> audioMixer;
    Ref<AudioMixerGroup> carEngineAudioMixer;

    // By the name under which the scene is loaded.
    static bool IsRaceScene(std::string_view sceneName);
    static bool IsMainMenuScene(std::string_view sceneName);
};
