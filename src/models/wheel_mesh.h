// A wheel around its middle. It turns about x; its outer side looks along +x, so the left ones are placed turned by 180 degrees.
#pragma once

#include "engine/render/mesh.h"

enum class WheelPart { Tyre, Rim, Disc };   // each has its own material, in this order

class WheelMesh : public Mesh {
public:
    float radius = 0.34f;
    float width = 0.225f;
    float rimRadius = 0.25f;
    int spokes = 5;
    float spokeWidth = 0.055f;       // at the hub; a third less outside
    float split = 0;                 // 0 to 1: how far each spoke parts into two
    float dish = 0.035f;             // how much deeper the hub lies than the rim's edge
    float cell = 0.011f;             // size of the rim's triangles

    void OnLoaded() override;

private:
    void Build();
};
