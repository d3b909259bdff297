// What happens to a camera's picture after the scene is drawn.
#pragma once

#include "engine/assets/asset.h"
#include "engine/events/event.h"
#include "engine/math/matrix.h"
#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"

enum class BloomFilter { Box, Bell };  // with which the glow is made smaller; the bell takes more samples, and flickers less

struct PostSettings {
    static constexpr float kUsualExposure = 0.7f;
    static constexpr Color kNoTone = {0.5f, 0.5f, 0.5f, 1};

    float exposure = kUsualExposure; // light is multiplied by it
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
    float temperature = 0, whiteTint = 0;  // the white balance, -100 to 100: from cold to warm, from green to purple
    float hueShift = 0;                    // degrees, from red towards green
    Color shadowTone = kNoTone, highlightTone = kNoTone;  // split toning
    float toneBalance = 0;                                // -100 to 100: above 0 more of the picture counts as highlights
    Matrix channelMixer;                                  // works on the light, before its tone

    void WithoutGrading();
    Matrix LightMixer() const;  // white balance, hue shift and channel mixer in one, so that they cost a pixel nothing
    bool OnlyExposes() const;   // beside the glow nothing else changes the picture
    bool HasSplitToning() const { return shadowTone != kNoTone || highlightTone != kNoTone; }
};

// Those of a scene. Without one the defaults hold.
class PostEffects : public Component, public PostSettings {
public:
    static const PostSettings& Current();
    // What the volumes on these layers make of them; without any, what the quality level leaves.
    static PostSettings Drawn(uint32_t volumeLayers = ~0u);
    static Event<> OnCurrentChanged;

    void OnEnable();
    void OnDisable();
    ~PostEffects() override;
};

// Such settings as an asset, for who chooses between several.
class VolumeProfile : public DataAsset, public PostSettings {};
