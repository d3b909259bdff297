// What a graphic draws: triangles in the space of its rectangle.
#pragma once

#include "engine/math/shapes.h"

struct UiVertex {
    Vector3 position;
    Vector2 uv;
    // What the interface's own shader needs to know. A material of a graphic's own may use it freely.
    Vector4 extra;
    uint32_t color = 0xffffffff;   // bytes r, g, b, a
    uint32_t second = 0;           // an outline's or border's colour
};

uint32_t ToBytes(Color color);
Color FromBytes(uint32_t color);

struct UiMesh {
    std::vector<UiVertex> vertices;
    std::vector<uint32_t> triangles;

    void Clear() { vertices.clear(), triangles.clear(); }
    bool Empty() const { return triangles.empty(); }
    // Returns the four corners, to be refined: lower left, upper left, upper right, lower right.
    std::span<UiVertex> AddQuad(Rect place, Rect uv, Color color);
    void AddTriangle(UiVertex a, UiVertex b, UiVertex c);
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c) { triangles.insert(triangles.end(), {a, b, c}); }
};

// What extra.w tells the interface's shader to draw.
namespace UiDrawing {
inline constexpr float kColor = 0;    // nothing but the colour; when the graphic has a texture, that one, tinted
inline constexpr float kTexture = 1;
inline constexpr float kGlyph = 2;    // extra: edge of the letter, edge of its outline, softness, all in values of the distance field
inline constexpr float kShape = 3;    // + width of the border. uv: place from the middle; extra: half the size, radius of the corners
// Below zero: a shape that fades over so many units on both sides of its edge.
}  // namespace UiDrawing
