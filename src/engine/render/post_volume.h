// Lays single values over a scene's PostEffects, wherever the camera is.
#pragma once

#include "engine/render/post_effects.h"

// Each value that is set takes the place of the scene's.
class PostOverrides : public DataAsset {
public:
    struct Bloom {
        std::optional<float> intensity;
        std::optional<BloomFilter> filter;
        std::optional<int> downscale, maxIterations;
        std::optional<bool> highQualityFiltering;
    };
    struct Effect {
        std::optional<float> intensity;
    };
    struct ColorAdjustments {
        std::optional<float> postExposure;          // EV from the usual exposure
        std::optional<float> contrast, saturation;  // per cent more
        std::optional<float> hueShift;              // degrees
        std::optional<Color> colorFilter;
    };
    struct WhiteBalance {
        std::optional<float> temperature, tint;
    };
    struct SplitToning {
        std::optional<Color> shadows, highlights;
        std::optional<float> balance;
    };
    struct ChannelMixer {
        std::optional<Vector3> redOut, greenOut, blueOut;  // per cent of the red, green and blue that come in
    };

    Bloom bloom;
    Effect vignette, chromaticAberration;
    ColorAdjustments colorAdjustments;
    WhiteBalance whiteBalance;
    SplitToning splitToning;
    ChannelMixer channelMixer;

    void ApplyTo(PostSettings& settings, float weight) const;
};

class PostVolume : public Component {
public:
    Ref<PostOverrides> sharedProfile;
    float priority = 0;  // a greater one lies over a smaller one
    float weight = 1;    // 0 to 1: how far the values go from those below it to its own

    static bool ApplyAll(PostSettings& settings, uint32_t layers);  // false: none is on these layers

    void OnEnable();
    void OnDisable();
    ~PostVolume() override { OnDisable(); }
};
