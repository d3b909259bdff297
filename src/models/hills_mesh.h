// Hills around a valley, to see from afar: low at its edge, higher further away.
#pragma once

#include "engine/render/mesh.h"

class HillsMesh : public Mesh {
public:
    List<Vector2> valley;  // x and z of a line along its middle
    float width = 400;     // m from that line to the first hills
    float depth = 1000;    // m that they reach back
    float height = 90;
    float cell = 60;                                                             // size of the triangles
    Color meadow = {0.72f, 0.85f, 0.62f, 1}, forest = {0.30f, 0.42f, 0.26f, 1};  // tints of the material

    void OnLoaded() override;

private:
    void Build();
    float AwayFromValley(Vector2 place) const;
};
