#pragma once

#include "engine/render/cube_texture.h"

// The light of the open scenes as it reaches one place, without shadows and effects.
struct CubeCapture {
    Vector3 position;
    int size = 128;                // pixels of a face
    float near = 0.3f, far = 1000;  // m
    uint32_t cullingMask = ~0u;

    Ref<CubeTexture> MakeCube() const;  // which is drawn when it is needed, from the scenes that are open then
    void DrawFace(CubeTexture& cube, int face) const;
};
