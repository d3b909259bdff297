// What happens to a camera's picture after the scene is drawn.
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/matrix.h"
#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"

enum class BloomFilter { Box, Bell };  // with which the glow is made smaller; the bell takes more samples, and flickers less

struct PostSettings {
    float exposure = 0.7f;             // light is multiplied by it
    float bloom = 0.35f;             // how much bright things glow
    float bloomThreshold = 1.1f;     // from this brightness on
    float contrast = 1.04f;
    float saturation = 1.08f;
    Color tint = Color::White();
    float vignette = 0.14f;          // how much darker the corners are
    float chromaticAberration = 0.002f;  // by how much of the picture red and blue part in its corners
    int bloomSteps = 5;              // times that the glow is halved in size: more reach further
    int bloomDownscale = 2;          // of the first of them
    BloomFilter bloomFilter = BloomFilter::Box;
    bool bloomHighQuality = false;   // it is enlarged again without corners
    Matrix channelMixer;             // works on the light, before its tone

    void WithoutGrading() { contrast = saturation = 1, tint = Color::White(); }
};

class PostOverride {
public:
    virtual ~PostOverride() = default;
    virtual void ApplyTo(PostSettings& settings) const = 0;
};

// Those of a scene. Without one the defaults hold.
class PostEffects : public Component, public PostSettings {
public:
    static const PostSettings& Current();
    static PostSettings Drawn();  // what the player's choice leaves of them; without one, the quality level
    static inline const PostOverride* Override = nullptr;

    void OnEnable();
    void OnDisable();
    ~PostEffects() override { OnDisable(); }
};

// Such settings as an asset, for who chooses between several.
class VolumeProfile : public DataAsset, public PostSettings {};
