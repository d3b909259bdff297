// Mesh effects that tell a gradient's shader where in the graphic each corner lies.
#pragma once

#include "engine/ui/graphic.h"

// In red and green of the colour: 0 to 1 across the box around the mesh.
class UIGradientRectUV : public ScreenComponent, public MeshEffect {
public:
    void OnEnable();
    void ChangeMesh(UiMesh& mesh) override;
};

// In the first number of the third coordinates (uv2.x): 0 at the bottom of the rectangle, 1 at its top.
class UIRectGradientCoords : public ScreenComponent, public MeshEffect {
public:
    void ChangeMesh(UiMesh& mesh) override;
};
