// Draws the blobs of a frame, those of one material together.
#pragma once

#include "engine/core/object.h"
#include "engine/math/shapes.h"

class Material;
class Mesh;
class Texture;

// A blob as it lies on the ground.
struct BlobShadowPose {
    std::array<Vector3, 4> corners;  // front right, front left, rear right, rear left
    Vector3 normal = Vector3::Up();
    float sagitta = 0;  // m by which its middle stands above its ends: positive on a crest
};

class BlobShadowInstancedRenderer {
public:
    // One draw for each material; for each SmallBatch of its blobs; for each blob.
    enum class BlobDrawPath { Instanced, InstancedRightSized, NonInstanced };
    static constexpr size_t MaxPerBatch = 500;  // of one material; more are dropped
    static constexpr size_t SmallBatch = 128;

    // For measurements.
    static inline BlobDrawPath DrawPath = BlobDrawPath::Instanced;
    static inline bool LogGroups = false;  // whenever their count or the path changes

    static void Submit(const Ref<Material>& material, const BlobShadowPose& pose, float alpha);
};

// Blobs that look the same share a material, and so a draw. The first template that is offered for a look holds.
class BlobShadowMaterialCache {
public:
    static Ref<Material> Get(const Material& model, const Ref<Texture>& texture, Color color, Vector4 tilingAndOffset);
};

// The shader places its points by their texture coordinates; those within let it bend.
class BlobShadowQuadMesh {
public:
    static constexpr int Divisions = 4;
    static const Ref<Mesh>& Shared();
};
