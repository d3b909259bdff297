#pragma once

#include "engine/assets/asset.h"

class SceneObject;

struct ChangableWheels {
    Ref<SceneObject> wheel;  // a template
};

// The wheels that a car can change to: the asset "Torvex_ChangableWheels".
class Torvex_ChangableWheels : public DataAsset {
public:
    static const Ref<Torvex_ChangableWheels>& Instance();
    List<ChangableWheels> wheels;
};
