#pragma once

#include "engine/assets/asset.h"

class SceneObject;

// Templates of what a car can be fitted with, for authors: the asset "Torvex_CustomizationSetups".
class Torvex_CustomizationSetups : public DataAsset {
public:
    static const Ref<Torvex_CustomizationSetups>& Instance();
    Ref<SceneObject> customization, decals, neons, paints, sirens, spoilers, upgrades, wheels;
};
