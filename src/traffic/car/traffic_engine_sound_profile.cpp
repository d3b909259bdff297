#include "traffic/car/traffic_engine_sound_profile.h"

#include "engine/audio/audio_clip.h"

DESCRIBE(TrafficEngineSoundProfile_SO::Layer) {
    FIELD(clip);
    FIELD(rpmCenter);
    FIELD(pitchMin);
    FIELD(pitchMax);
}

DESCRIBE(TrafficEngineSoundProfile_SO) {
    FIELD(layers);
    FIELD(gearTopSpeedsKmh);
    FIELD(shiftRpm01);
    FIELD(idleRpm01);
    FIELD(volume);
    FIELD(pitchMultiplier);
}

float TrafficEngineSoundProfile_SO::ComputeTargetRpm01(float kmh) const {
    if (gearTopSpeedsKmh.empty()) return idleRpm01;
    float lower = 0, start = idleRpm01;
    for (const float upper : gearTopSpeedsKmh) {
        if (upper >= kmh) return Remap(kmh, lower, upper, start, 1);
        lower = upper;
        start = shiftRpm01;
    }
    return 1;
}

float TrafficEngineSoundProfile_SO::LayerWeight(int layer, int count, float rpm01) const {
    if (rpm01 <= layers[0].rpmCenter) return layer == 0;
    if (rpm01 >= layers[count - 1].rpmCenter) return layer == count - 1;
    int lower = 0;
    while (layers[lower + 1].rpmCenter < rpm01) ++lower;
    const float angle = InverseLerp(layers[lower].rpmCenter, layers[lower + 1].rpmCenter, rpm01) * kPi / 2;
    if (layer == lower) return std::cos(angle);
    return layer == lower + 1 ? std::sin(angle) : 0;
}

float TrafficEngineSoundProfile_SO::LayerPitch(int layer, int count, float rpm01) const {
    const float from = layer > 0 ? layers[layer - 1].rpmCenter : 0;
    const float to = layer + 1 < count ? layers[layer + 1].rpmCenter : 1;
    return pitchMultiplier * Remap(rpm01, from, to, layers[layer].pitchMin, layers[layer].pitchMax);
}
