// Smooth surfaces through rows of points. A row that stands twice makes a sharp edge, of shape or of colour.
#pragma once

#include "engine/animation/pose.h"
#include "engine/render/mesh_builder.h"

struct SheetPoint {
    Vector3 position;
    Color color;
};
using SheetRow = std::vector<SheetPoint>;

// Its front is where the rows follow each other upwards and their points run to the right. Closed: each row is a ring.
void AddSheet(MeshBuilder& builder, const std::vector<SheetRow>& rows, bool closed = false);

// A cut through a limb or a housing, across its own z. Seen from outside, the rings follow each other along that.
struct LoftRing {
    Vector3 at;
    Vector2 radii;
    Color color = Color::White();
    Quaternion turn;
};

// One vertex for each side of each ring. Squareness: from an ellipse at 0 to a box at 1.
void AddLoft(MeshBuilder& builder, const std::vector<LoftRing>& rings, int sides, float squareness = 0);

// { "kind": "LoftMesh", "rings": [{ "at": [0, 0, 0], "radii": [0.1, 0.05], "color": "#202020" }, ...] }
class LoftMesh : public Mesh {
public:
    List<LoftRing> rings;
    int sides = 16;
    float squareness = 0;

    void OnLoaded() override;
};
