#pragma once

#include "engine/assets/asset.h"

class AudioClip;

// How one kind of traffic vehicle sounds. Engine speeds are shares of the highest one.
class TrafficEngineSoundProfile_SO : public DataAsset {
public:
    struct Layer {
        Ref<AudioClip> clip;               // a loop
        float rpmCenter = 0;               // here it plays alone
        float pitchMin = 0, pitchMax = 0;  // at the ends of its range
    };
    List<Layer> layers = List<Layer>(4);  // from the lowest up
    List<float> gearTopSpeedsKmh = {20, 40, 65, 95};
    float shiftRpm01 = 0.45f;  // just after a change of gear
    float idleRpm01 = 0.1f;
    float volume = 1;
    float pitchMultiplier = 1;

    float ComputeTargetRpm01(float kmh) const;
    // Of a layer among the lowest `count`. Two neighbours are as loud together as one is alone.
    float LayerWeight(int layer, int count, float rpm01) const;
    float LayerPitch(int layer, int count, float rpm01) const;
};
