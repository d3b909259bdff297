/*
 * Packs colours into four bytes and appends quads and triangles to a mesh.
 */
#include "engine/ui/mesh.h"

uint32_t ToBytes(Color color) {
    // Clamps first, so no channel spills into the next; adding a half rounds, and 0.5 becomes 128.
    auto byte = [](float value) { return static_cast<uint32_t>(Clamp01(value) * 255 + 0.5f); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

Color FromBytes(uint32_t color) {
    auto channel = [&](int shift) { return static_cast<float>(color >> shift & 0xff) / 255; };
    return {channel(0), channel(8), channel(16), channel(24)};
}

std::span<UiVertex> UiMesh::AddQuad(Rect place, Rect uv, Color color) {
    auto first = static_cast<uint32_t>(vertices.size());
    uint32_t bytes = ToBytes(color);
    vertices.push_back({{place.x, place.y, 0}, {uv.x, uv.y}, {}, bytes});
    vertices.push_back({{place.x, place.Top(), 0}, {uv.x, uv.Top()}, {}, bytes});
    vertices.push_back({{place.Right(), place.Top(), 0}, {uv.Right(), uv.Top()}, {}, bytes});
    vertices.push_back({{place.Right(), place.y, 0}, {uv.Right(), uv.y}, {}, bytes});
    for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) triangles.push_back(first + corner);
    // Points into the vertex list, so it holds only until more vertices are added.
    return {vertices.data() + first, 4};
}

// Taken as copies, so corners from this same mesh survive when its list grows.
void UiMesh::AddTriangle(UiVertex a, UiVertex b, UiVertex c) {
    for (const UiVertex& vertex : {a, b, c}) {
        triangles.push_back(static_cast<uint32_t>(vertices.size()));
        vertices.push_back(vertex);
    }
}
