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
};

// What extra.w tells the interface's shader to draw.
namespace UiDrawing {
inline constexpr float kPicture = 0;  // a texture, tinted
inline constexpr float kGlyph = 1;    // extra: edge of the letter, edge of its outline, softness (all in distance field values)
inline constexpr float kShape = 2;    // uv: place from the middle; extra: half the size, then radius + 4096 * border (whole units / 16)
}  // namespace UiDrawing
