#pragma once

#include "engine/render/material.h"

class Mesh;

// What Drawing::DrawMany has asked for in this frame.
struct Crowd {
    Ref<Mesh> mesh;
    int part;
    Ref<Material> material;
    std::vector<Matrix> places;
    PropertyValues values;
    int layer;
};
class Crowds {
public:
    static std::vector<Crowd>& Now();
    static void Draw(uint32_t layers, int fromQueue, int toQueue);
};
