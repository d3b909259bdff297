#pragma once

#include "engine/objects/scene_object.h"

class Torvex_GroundMaterials;
class Torvex_SceneManager;
class Torvex_Settings;

// The base of what belongs to the scene rather than to one car.
class Torvex_GenericComponent : public Component {
public:
    const Ref<Torvex_Settings>& TorvexSettings();
    const Ref<Torvex_GroundMaterials>& TorvexGroundMaterials();
    const Ref<Torvex_SceneManager>& TorvexSceneManager();

private:
    Ref<Torvex_Settings> settings;
    Ref<Torvex_GroundMaterials> groundMaterials;
    Ref<Torvex_SceneManager> sceneManager;
};

// The base of the simulation's own widgets.
class Torvex_UIComponent : public Component {
public:
    const Ref<Torvex_Settings>& TorvexSettings();
    const Ref<Torvex_SceneManager>& TorvexSceneManager();

private:
    Ref<Torvex_Settings> settings;
    Ref<Torvex_SceneManager> sceneManager;
};
