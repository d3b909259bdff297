#pragma once

#include "engine/objects/scene_object.h"

class MeshFilter;

// How large the solid parts below an object are together. What is switched off doesn't count, nor do trails and particles.
class Torvex_GetBounds {
public:
    static std::optional<Bounds> GetBounds(const Transform& root);  // in the world; none when nothing is there
    static Vector3 GetBoundsCenter(const Transform& root);          // in the world; its origin when nothing is there
    // Half of the longest side, as the object stands without its own rotation.
    static float MaxBoundsExtent(const Transform& root);
    static Ref<MeshFilter> GetBiggestMesh(const Transform& root);  // by the diagonal of its mesh
};
