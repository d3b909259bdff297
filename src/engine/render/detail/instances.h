#pragma once

#include "engine/math/matrix.h"

// Where each object of a draw stands: Scene.glsl reads it by the number of the instance.
class Instances {
public:
    void Clear() { rows.clear(); }
    void Add(const Matrix& world, uint32_t userValue = 0, float fade = 1, bool shaded = true, uint32_t renderingLayers = 1);
    void AddValue(Vector4 value) { rows.push_back(value); }  // after all objects
    void Bind();

private:
    std::vector<Vector4> rows;
    unsigned buffer = 0, texture = 0;
};
