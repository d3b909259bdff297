// Shapes made of triangles. Several renderers can share one; who wants to change it for himself takes a copy.
#pragma once

#include "engine/assets/asset.h"
#include "engine/render/gpu_mesh.h"

class Mesh : public DataAsset {
public:
    Mesh() = default;
    ~Mesh() override;
    Ref<Mesh> Copy() const;

    // One for each vertex, or none at all. Seen from outside, triangles turn clockwise.
    // Positions, normals and tangents may change in every frame: they go to the graphics memory without the rest.
    const std::vector<Vector3>& Positions() const { return Made().positions; }
    const std::vector<Vector3>& Normals() const { return Made().normals; }
    const std::vector<Vector4>& Tangents() const { return Made().tangents; }  // w: 1 or -1, the side of the third axis
    const std::vector<Color>& Colors() const { return Made().colors; }
    const std::vector<Vector4>& Uvs(int channel = 0) const { return Made().uvs.at(static_cast<size_t>(channel)); }
    void SetPositions(std::vector<Vector3> next);  // the bounds follow them
    void SetNormals(std::vector<Vector3> next) { normals = std::move(next), moved = true; }
    // The same into the memory that the mesh has, for what changes often. As many as it has vertices; the bounds stay.
    void MoveVertices(std::span<const Vector3> next);
    void TurnNormals(std::span<const Vector3> next);
    void SetTangents(std::vector<Vector4> next) { tangents = std::move(next), moved = true; }
    void SetColors(std::vector<Color> next) { colors = std::move(next), changed = true; }
    void SetUvs(int channel, std::vector<Vector4> next) {
        uvs.at(static_cast<size_t>(channel)) = std::move(next), changed = true;
    }
    // Some of the vertices, from `first` on, of a mesh that has these parts: only they go to the graphics memory. The bounds stay.
    struct Corner {
        Vector3 position, normal;
        Vector4 tangent;
        Color color;
    };
    void ChangeVertices(size_t first, std::span<const Corner> next);
    // For a mesh of one part that is made anew again and again: the lists as they stand, to be filled and handed back, so that
    // they keep their memory.
    struct Lists {
        std::vector<Vector3> positions, normals;
        std::vector<Vector4> tangents;
        std::vector<Color> colors;
        std::array<std::vector<Vector4>, 6> uvs;
        std::vector<uint32_t> indices;
    };
    Lists TakeLists();
    void SetLists(Lists next);
    int VertexCount() const { return Made().vertexCount; }

    // Each part has a material of its own.
    struct Part {
        std::vector<uint32_t> indices;
        Topology topology = Topology::Triangles;
        int first = 0, count = 0;  // among all indices
    };
    const std::vector<Part>& Parts() const { return Made().parts; }
    void SetPart(int part, std::vector<uint32_t> indices, Topology topology = Topology::Triangles);
    void SetPartCount(int count) { parts.resize(static_cast<size_t>(count)), indicesChanged = true; }

    const Bounds& GetBounds() const { return bounds; }
    void SetBounds(const Bounds& next);
    // Whether they have never changed since somebody first asked this. The renderers of the mesh hear when they do.
    bool RelyOnBounds() { return reliedOn = !boundsVary; }
    void FitBounds();
    void MakeNormals();   // smooth where triangles share a vertex
    void Clear();

    const GpuMesh& Gpu();  // with everything that was changed
    int64_t Bytes() const { return gpu ? gpu->Bytes() : 0; }  // that it takes in the graphics memory
    uint32_t SortNumber() const { return sortNumber; }

protected:
    // For shapes that take long to work out: it happens when somebody looks at them, so never in a run without a picture.
    // Until then, and afterwards, the bounds are these.
    void MakeWhenNeeded(const Bounds& size, std::function<void()> work) { SetBounds(size), make = std::move(work); }

private:
    const Mesh& Made() const {
        if (make) [[unlikely]] const_cast<Mesh*>(this)->MakeNow();
        return *this;
    }
    void MakeNow();
    void Upload();
    void Check() const;
    static uint32_t NextSortNumber();

    std::vector<Vector3> positions, normals;
    std::vector<Vector4> tangents;
    std::vector<Color> colors;
    std::array<std::vector<Vector4>, 6> uvs;
    std::vector<Part> parts;
    Bounds bounds;
    int vertexCount = 0;
    bool reliedOn = false, boundsVary = false;
    bool moved = true, changed = true, indicesChanged = true;  // which parts the graphics memory does not have yet
    size_t changedFrom = 0, changedTo = 0;  // those that it has, but for some vertices
    uint32_t layout = 0;  // which parts of a vertex the graphics memory holds
    std::unique_ptr<GpuMesh> gpu;
    uint32_t sortNumber = NextSortNumber();
    std::function<void()> make;          // still to be done
};
