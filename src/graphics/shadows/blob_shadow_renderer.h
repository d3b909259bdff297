// Draws the blobs of a frame, those of one material together.
#pragma once

#include "engine/core/object.h"
#include "engine/math/vector.h"

class Material;

// A blob as it lies on the ground.
struct BlobShadowPose {
    std::array<Vector3, 4> corners;  // front right, front left, rear right, rear left
    Vector3 normal = Vector3::Up();
    float sagitta = 0;  // m by which its middle stands above its ends: positive on a crest
};

class BlobShadowInstancedRenderer {
public:
    static constexpr size_t MaxPerBatch = 500;  // of one material; more are dropped
    static constexpr size_t PerDraw = 32;       // as the shader's arrays
    static inline bool Instanced = true;        // false: a draw for each

    static void Submit(const Ref<Material>& material, const BlobShadowPose& pose, float alpha);
};
