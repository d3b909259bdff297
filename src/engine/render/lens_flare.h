#pragma once

#include "engine/render/renderer.h"

// What a bright light at its object's place does in the lens: a glow, and ghosts on a line through the picture's middle.
// Its material has the shader "LensFlare".
class LensFlare : public Renderer {
public:
    float intensity = 1;
    float occlusionRadius = 0.1f;                                   // m around it that things must cover to hide it
    float occlusionOffset = 0.05f;                                  // m before it from which on they do
    int occlusionSamples = 8;                                       // places at which that is tried
    float maxAttenuationDistance = 100, maxAttenuationScale = 100;  // m at which it has faded, and shrunk, to nothing

    LensFlare() { shadowCasting = ShadowCasting::Off; }
    Bounds LocalBounds() const override { return {{}, Vector3::One() * (occlusionRadius + occlusionOffset)}; }
    Mesh* DrawnMesh() const override;

    void LateUpdate();
};
