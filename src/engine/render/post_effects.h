// What happens to a camera's picture after the scene is drawn.
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"

struct PostSettings {
    float exposure = 0.7f;             // light is multiplied by it
    float bloom = 0.35f;             // how much bright things glow
    float bloomThreshold = 1.1f;     // from this brightness on
    float contrast = 1.04f;
    float saturation = 1.08f;
    Color tint = Color::White();
    float vignette = 0.14f;          // how much darker the corners are
};

// Those of a scene. Without one the defaults hold.
class PostEffects : public Component, public PostSettings {
public:
    static const PostSettings& Current();
    void OnEnable();
    void OnDisable();
    ~PostEffects() override { OnDisable(); }
};

// Such settings as an asset, for who chooses between several.
class VolumeProfile : public DataAsset, public PostSettings {};
