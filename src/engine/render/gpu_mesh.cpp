#include "engine/render/gpu_mesh.h"

#include "engine/render/gl.h"
#include "engine/render/graphics_states.h"

GpuMesh::GpuMesh(const std::vector<Field>& fields, int bytesPerVertex, const std::vector<Field>& moving, int bytesPerMoving)
    : bytesPerVertex(bytesPerVertex), bytesPerMoving(bytesPerMoving) {
    NeedGl();
    gl.GenVertexArrays(1, &array);
    gl.BindVertexArray(array);
    auto stream = [&](unsigned& buffer, const std::vector<Field>& parts, int bytes) {
        gl.GenBuffers(1, &buffer);
        gl.BindBuffer(GL_ARRAY_BUFFER, buffer);
        for (const Field& field : parts) {
            const auto place = static_cast<unsigned>(field.part);
            coloured |= field.part == VertexPart::Color;
            layout.push_back({field.part, field.numbers, field.bytes, &buffer == &movingBuffer});
            gl.EnableVertexAttribArray(place);
            gl.VertexAttribPointer(place, field.numbers, field.bytes ? GL_UNSIGNED_BYTE : GL_FLOAT, field.bytes, bytes,
                                   reinterpret_cast<const void*>(static_cast<intptr_t>(field.offset)));
        }
    };
    stream(vertexBuffer, fields, bytesPerVertex);
    if (!moving.empty()) stream(movingBuffer, moving, bytesPerMoving);
    gl.GenBuffers(1, &indexBuffer);
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    ++GraphicsMemory::meshes;
}

void GpuMesh::Count(Buffer buffer, size_t bytes) {
    GraphicsMemory::meshBytes += static_cast<int64_t>(bytes) - static_cast<int64_t>(std::exchange(held[buffer], bytes));
}

GpuMesh::~GpuMesh() {
    gl.DeleteVertexArrays(1, &array);
    for (const unsigned* buffer : {&vertexBuffer, &movingBuffer, &indexBuffer})
        if (*buffer) gl.DeleteBuffers(1, buffer);
    for (const Buffer buffer : {Vertices, Moving, Indices}) Count(buffer, 0);
    --GraphicsMemory::meshes;
}

void GpuMesh::SetVertices(const void* vertices, size_t count, bool often) {
    Count(Vertices, count * static_cast<size_t>(bytesPerVertex));
    gl.BindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    gl.BufferData(GL_ARRAY_BUFFER, static_cast<ptrdiff_t>(count * static_cast<size_t>(bytesPerVertex)), vertices,
                  often ? GL_STREAM_DRAW : GL_STATIC_DRAW);
}

void GpuMesh::SetMoving(const void* vertices, size_t count) {
    Count(Moving, count * static_cast<size_t>(bytesPerMoving));
    gl.BindBuffer(GL_ARRAY_BUFFER, movingBuffer);
    gl.BufferData(GL_ARRAY_BUFFER, static_cast<ptrdiff_t>(count * static_cast<size_t>(bytesPerMoving)), vertices,
                  GL_DYNAMIC_DRAW);
}

namespace {
void ChangeBuffer(unsigned buffer, const void* data, size_t first, size_t count, int bytesEach) {
    const auto bytes = static_cast<size_t>(bytesEach);
    gl.BindBuffer(GL_ARRAY_BUFFER, buffer);
    gl.BufferSubData(GL_ARRAY_BUFFER, static_cast<ptrdiff_t>(first * bytes), static_cast<ptrdiff_t>(count * bytes), data);
}
}  // namespace

void GpuMesh::ChangeVertices(const void* vertices, size_t first, size_t count) {
    ChangeBuffer(vertexBuffer, vertices, first, count, bytesPerVertex);
}
void GpuMesh::ChangeMoving(const void* vertices, size_t first, size_t count) {
    ChangeBuffer(movingBuffer, vertices, first, count, bytesPerMoving);
}

void GpuMesh::SetIndices(const void* indices, size_t bytes, bool nextWide, bool often) {
    wide = nextWide;
    Count(Indices, bytes);
    gl.BindVertexArray(array);
    gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<ptrdiff_t>(bytes), indices, often ? GL_STREAM_DRAW : GL_STATIC_DRAW);
}
void GpuMesh::SetIndices(std::span<const uint32_t> indices, bool often) {
    SetIndices(indices.data(), indices.size_bytes(), true, often);
}
void GpuMesh::SetIndices(std::span<const uint16_t> indices, bool often) {
    SetIndices(indices.data(), indices.size_bytes(), false, often);
}

void GpuMesh::Draw(int firstIndex, int indices, int instances, Topology topology) const {
    GraphicsStateCollection::Record(layout);
    gl.BindVertexArray(array);
    // What a mesh does not have reads as this. A drawn array may have left anything there.
    if (!coloured) gl.VertexAttrib4f(static_cast<unsigned>(VertexPart::Color), 1, 1, 1, 1);
    gl.DrawElementsInstanced(topology == Topology::Lines ? GL_LINES : GL_TRIANGLES, indices,
                             wide ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT,
                             reinterpret_cast<const void*>(static_cast<intptr_t>(firstIndex) * (wide ? 4 : 2)), instances);
}

const GpuMesh& GpuMesh::WholeTarget() {
    static const GpuMesh& mesh = *[] {
        auto* made = new GpuMesh({{VertexPart::Position, 2, 0}, {VertexPart::Uv0, 2, 8}}, 16);
        const float corners[] = {-1, -1, 0, 0, -1, 3, 0, 2, 3, -1, 2, 0};
        const uint16_t order[] = {0, 1, 2};
        made->SetVertices(corners, 3);
        made->SetIndices(order);
        return made;
    }();
    return mesh;
}
