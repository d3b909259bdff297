// Tyres and rims that can be combined, with few triangles. Both turn about x, show their outer side along +x, and are made
// for a wheel of the size below: cars scale them.
#pragma once

#include "engine/render/mesh.h"

inline constexpr float kModelWheelRadius = 0.33f, kModelWheelWidth = 0.24f;

// The second part is the brake's disc, with the dark behind it.
class CarTyreMesh : public Mesh {
public:
    int segments = 40;
    void OnLoaded() override;
};

class CarRimMesh : public Mesh {
public:
    int segments = 40;
    int spokes = 5;
    float hubWidth = 0.06f, tipWidth = 0.04f;  // of a spoke, m
    float fork = 0;                            // degrees by which each spoke parts to both sides; 0: it does not
    float twist = 0;                           // degrees by which its tip runs ahead
    float dish = 0.03f;                        // m that the hub lies deeper than the edge
    float lip = 0.014f;                        // m; the width of the edge
    void OnLoaded() override;
};
