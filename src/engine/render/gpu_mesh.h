#pragma once

#include "engine/standard.h"

enum class VertexPart { Position, Normal, Tangent, Color, Uv0, Uv1, Uv2, Uv3, Uv4, Uv5 };
enum class Topology { Triangles, Lines };

struct VertexAttribute {
    VertexPart part;
    int numbers;
    bool bytes;
    int stream;  // 1: that of what moves
    bool operator==(const VertexAttribute&) const = default;
};
using VertexLayout = std::vector<VertexAttribute>;

// Vertices and indices in the graphics memory, from a stream of any layout. What changes often may have a stream of its own.
class GpuMesh {
public:
    struct Field {
        VertexPart part;
        int numbers;         // 1 to 4
        int offset;          // in bytes, within the vertex
        bool bytes = false;  // 0 to 255 reads as 0 to 1; otherwise floats
    };
    GpuMesh(const std::vector<Field>& fields, int bytesPerVertex, const std::vector<Field>& moving = {}, int bytesPerMoving = 0);
    GpuMesh(const GpuMesh&) = delete;
    ~GpuMesh();

    // Replace what was there. Often: the contents change in most frames.
    void SetVertices(const void* vertices, size_t count, bool often = false);
    void SetMoving(const void* vertices, size_t count);
    // Only some, from `first` on, where there are as many already.
    void ChangeVertices(const void* vertices, size_t first, size_t count);
    void ChangeMoving(const void* vertices, size_t first, size_t count);
    void SetIndices(std::span<const uint32_t> indices, bool often = false);
    void SetIndices(std::span<const uint16_t> indices, bool often = false);

    const VertexLayout& Layout() const { return layout; }
    int64_t Bytes() const { return static_cast<int64_t>(held[Vertices] + held[Moving] + held[Indices]); }

    // With the program and the state that are in use.
    void Draw(int firstIndex, int indices, int instances = 1, Topology topology = Topology::Triangles) const;

    // Three corners that cover the whole target; a shader reads position and uv0.
    static const GpuMesh& WholeTarget();

private:
    void SetIndices(const void* indices, size_t bytes, bool wide, bool often);
    enum Buffer { Vertices, Moving, Indices };
    void Count(Buffer buffer, size_t bytes);

    std::array<size_t, 3> held{};

    VertexLayout layout;
    int bytesPerVertex, bytesPerMoving;
    bool wide = true, coloured = false;
    unsigned array = 0, vertexBuffer = 0, movingBuffer = 0, indexBuffer = 0;
};
