// Plain shapes as assets, a metre in size unless the content says otherwise: { "kind": "BoxMesh", "size": [2, 1, 4] }.
// "Box", "Sphere", "Cylinder" and "Plane" are always there. An AssembledMesh puts several shapes together, each with its colour.
#pragma once

#include "engine/render/mesh.h"

class BoxMesh : public Mesh {
public:
    Vector3 size = Vector3::One();
    float rounding = 0;  // radius of the edges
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
    float metresPerPicture = 0;  // a texture repeats so often; 0: it covers the whole plane
    void OnLoaded() override;
};

// Other meshes in one, so that they are drawn at once:
//     { "kind": "AssembledMesh", "pieces": [{ "mesh": "@Cylinder", "position": [0, 3, 0], "scale": [0.1, 6, 0.1], "color": "#40454A" }, ...] }
class AssembledMesh : public Mesh {
public:
    struct Piece {
        Ref<Mesh> mesh;
        Vector3 position, rotation;  // degrees
        Vector3 scale = Vector3::One();
        Color color = Color::White();
        int part = 0;    // whose material it has
        int copies = 1;  // each a step further
        Vector3 step;
        Vector3 turn;  // degrees about the middle of everything, from each copy to the next
    };
    List<Piece> pieces;
    void OnLoaded() override;
};
