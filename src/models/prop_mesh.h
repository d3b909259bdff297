// A thing beside a road, put together from a few angular pieces. It is drawn with the material "Scenery".
//
//     { "kind": "PropMesh", "pieces": [
//       { "size": [0.3, 2, 0.3], "color": "#5A4632" },
//       { "shape": "Column", "at": [0, 1.5, 0], "size": [4, 7, 4], "taper": [0, 0], "color": "#2F5A3C" } ] }
//
// Metres. It stands on y = 0; beside a road the traffic passes at -x and goes towards +z.
#pragma once

#include "engine/render/mesh.h"
#include "models/facets.h"

class PropMesh;

enum class PropShape { Box, Column, Ball };

struct PropPiece {
    PropShape shape = PropShape::Box;
    Ref<PropMesh> prop;         // in place of a shape: all of another one, scaled by the size and tinted by the colour
    Vector3 at;                 // the middle of its bottom
    std::optional<Vector3> to;  // of its top: a beam between two points, whatever the height and the turn say
    Vector3 size = Vector3::One();
    Vector3 turn;            // degrees
    Vector2 taper = {1, 1};  // the top's share of the size along x and z: [0, 0] makes a point, [0, 1] a roof
    int sides = 6;           // of columns and balls
    float rough = 0;         // share of its size by which its corners stray
    Color color = Color::White();
    float glow = 0;   // 1: shows its colour in the dark; more: a lamp
    Vector2 windows;  // m from one to the next, along and up; 0: none

    int copies = 1;
    Vector3 step;                           // from one copy to the next
    std::optional<Vector3> toStep;          // of their tops, where that differs
    float spin = 0;                         // degrees about the prop's own z axis through `at`, from one copy to the next
    bool mirrorX = false, mirrorZ = false;  // the same again on the other side
};

Facets ShapeOf(const List<PropPiece>& pieces);

class PropMesh : public Mesh {
public:
    List<PropPiece> pieces;

    const Facets& Shape() const { return facets; }
    void OnLoaded() override;

private:
    Facets facets;
};
