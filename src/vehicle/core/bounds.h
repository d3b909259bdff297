#pragma once

#include "engine/objects/scene_object.h"

class MeshFilter;

// How large the visible parts below an object are together. Trails and particles don't count.
class Torvex_GetBounds {
public:
    static Vector3 GetBoundsCenter(const Transform& root);  // in the world; its origin when nothing is seen
    // As it would be without the object's own rotation: the largest half of length, width and height.
    static float MaxBoundsExtent(Transform& root);
    static Ref<MeshFilter> GetBiggestMesh(Transform& root);
};
