#pragma once

#include "engine/core/object.h"

class Torvex_ChangableWheels;
class Torvex_GroundMaterials;
class Torvex_SceneManager;
class Torvex_Settings;

// What everything in the vehicle simulation can ask for. The settings and tables are copies for this run of the game: their
// changes never reach the assets.
class Torvex_Shared {
public:
    static const Ref<Torvex_Settings>& TorvexSettings();
    static const Ref<Torvex_GroundMaterials>& TorvexGroundMaterials();
    static const Ref<Torvex_ChangableWheels>& TorvexChangableWheels();
    static const Ref<Torvex_SceneManager>& TorvexSceneManager();
};
