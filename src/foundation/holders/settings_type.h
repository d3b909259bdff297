#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/settings.h"

enum class MaterialQuality { Low = 1, Medium = 2, High = 4 };

// What effects may cost at a quality level.
class SettingsType_SO : public DataAsset {
public:
    // Smoke: particles a second and a metre, before and during the race, of the player's car and of the others'.
    int smokePreRaceMaxParticles = 0, smokeRaceMaxParticles = 0;
    float preRaceEmissionRateOverTimeForPlayer = 0, preRaceEmissionRateOverTimeDistanceForPlayer = 0;
    float preRaceEmissionRateOverTimeForAI = 0, preRaceEmissionRateOverTimeDistanceForAI = 0;
    float raceEmissionRateOverTimeForPlayer = 0, raceEmissionRateOverTimeDistanceForPlayer = 0;
    float raceEmissionRateOverTimeForAI = 0, raceEmissionRateOverTimeDistanceForAI = 0;
    int smokeEmissionRate = 0;  // where a tyre touches the road

    int groundMaxParticleCountPercentage = 0;  // 0 to 100
    bool skidmarksOn = false;
    MaterialQuality materialQuality = MaterialQuality::Low;
    bool usePostProcessingVolume = false, useFog = false, useStoreGroundReflection = false;
};

class SettingsTypeHolder_SO : public DataAsset {
public:
    OrderedMap<QualitySettings, Ref<SettingsType_SO>> settingsSOdict;
};
