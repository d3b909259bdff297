#pragma once

#include "engine/assets/asset.h"

class CarBehaviorBaseline_SO;
class CarPhysicsSettings_SO;

// Which cars get their physics from their profile and upgrades. The others drive as their template is.
class CarPhysicsRuntimeConfig_SO : public DataAsset {
public:
    static constexpr const char* ResourcesPath = "Car Physics Runtime";
    static Ref<CarPhysicsRuntimeConfig_SO> Load() { return Assets::Load<CarPhysicsRuntimeConfig_SO>(ResourcesPath); }  // or none

    bool enabledForPlayer = false;
    bool enabledForRival = true;
    bool enabledForPolice = true;
    bool applyBaselineToRival = true;  // and to the police
    Ref<CarPhysicsSettings_SO> settings;
    Ref<CarBehaviorBaseline_SO> behaviorBaseline;
};
