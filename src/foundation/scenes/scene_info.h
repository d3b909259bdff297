#pragma once

#include "foundation/types/app.h"

enum class SceneType {
    Default,         // a scene
    Addressed,       // a scene by address
    PrefabAddressed  // a template that stands in for a scene
};

// How one of the game's scenes is loaded.
struct SceneInfo {
    SceneNames SceneNameEnum = SceneNames::Main_Menu;
    std::string SceneName;
    ::SceneType SceneType = ::SceneType::Default;
    // Addresses of templates. The second one replaces the first where it is given, and then the third one joins it.
    std::string PrefabScene, RuntimePrefabScene, LatePrefabScene;
};
