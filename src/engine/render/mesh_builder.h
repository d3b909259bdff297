// Puts a mesh together, vertex by vertex.
#pragma once

#include "engine/render/mesh.h"

class MeshBuilder {
public:
    struct Vertex {
        Vector3 position, normal;
        Vector2 uv;
        Color color = Color::White();
    };

    uint32_t Add(const Vertex& vertex);
    // Clockwise, seen from outside.
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    void AddQuad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) { AddTriangle(a, b, c), AddTriangle(a, c, d); }
    // A grid over two running numbers from 0 to 1: its front is where the second one runs up and the first one to the right.
    void AddGrid(int columns, int rows, const std::function<Vertex(float u, float v)>& at);
    // What follows belongs to this part of the mesh.
    void BeginPart(int part) { current = static_cast<size_t>(part); }
    int VertexCount() const { return static_cast<int>(vertices.size()); }
    std::vector<Vertex>& Vertices() { return vertices; }

    void Fill(Mesh& mesh) const;

private:
    std::vector<Vertex> vertices;
    std::vector<std::vector<uint32_t>> parts;
    size_t current = 0;
};
