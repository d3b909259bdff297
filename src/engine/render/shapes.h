// Plain shapes as assets, a metre in size unless the content says otherwise: { "kind": "BoxMesh", "size": [2, 1, 4] }.
// "Box", "Sphere", "Cylinder" and "Plane" are always there.
#pragma once

#include "engine/render/mesh.h"

class BoxMesh : public Mesh {
public:
    Vector3 size = Vector3::One();
    float rounding = 0;            // radius of the edges
    void OnLoaded() override;
};

class SphereMesh : public Mesh {
public:
    float radius = 0.5f;
    int segments = 32;
    void OnLoaded() override;
};

// Upright, around its middle.
class CylinderMesh : public Mesh {
public:
    float radius = 0.5f;
    float topRadius = 0.5f;
    float height = 1;
    int segments = 32;
    void OnLoaded() override;
};

// Flat ground that looks up.
class PlaneMesh : public Mesh {
public:
    Vector2 size = {1, 1};
    float metresPerPicture = 0;    // a texture repeats so often; 0: it covers the whole plane
    void OnLoaded() override;
};
