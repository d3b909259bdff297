#pragma once

#include "engine/math/matrix.h"
#include "engine/math/shapes.h"

class Mesh;

// Coloured triangles without normals: their shaders (Scenery, Land, Highway) light each by how it lies. So corners are shared,
// and thousands of things are quickly put into one mesh.
class Facets {
public:
    struct Corner {
        Vector3 position;
        Color color;
        Vector2 at;        // on a wall in bays and floors, 0 without windows; on a road in metres
        float height = 0;  // m above the foot of its thing, by which it sinks in the distance
        float glow = 0;    // 0: lit by the sky; 1: shows its colour by itself; more: shines
    };

    uint32_t Add(const Corner& corner);
    // Clockwise, seen from outside.
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c) { indices.insert(indices.end(), {a, b, c}); }
    void AddQuad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) { indices.insert(indices.end(), {a, b, c, a, c, d}); }
    // Its front is where rows run up and columns to the right; `mirrored` makes that its back.
    void AddGrid(int columns, int rows, bool mirrored, const std::function<Corner(int column, int row)>& at);
    void Append(const Facets& thing, const Matrix& place, Color tint = Color::White());

    const std::vector<Corner>& Corners() const { return corners; }
    std::vector<Corner>& Corners() { return corners; }
    void Fill(Mesh& mesh) const;

private:
    std::vector<Corner> corners;
    std::vector<uint32_t> indices;
};
