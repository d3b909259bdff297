// Trees. No two seeds give the same one.
#pragma once

#include "models/kept_mesh.h"

enum class TreeKind { Broad, Conifer, Poplar, Bush };
enum class TreePart { Leaves, Bark };   // each has its own material, in this order

class TreeMesh : public KeptMesh {
public:
    TreeKind tree = TreeKind::Broad;
    float height = 7;         // m
    float width = 5;          // of the crown
    float trunk = 2;          // how high its lowest leaves hang
    int seed = 1;
    float cell = 0.28f;       // size of the triangles

    void OnLoaded() override;

private:
    void Build();
};
