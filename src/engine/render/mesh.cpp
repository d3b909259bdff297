/*
 * Keeps a shape's vertex and index lists in main memory and brings the graphics memory up to date
 * when Gpu() is called. Setters store lists and raise flags, or widen a range of changed vertices;
 * Upload checks the lists, sends what is marked and lowers the marks. Positions, normals and
 * tangents travel in one stream, colors and uvs in another, so that movement leaves the second
 * alone. Work put off by MakeWhenNeeded runs at the first call that passes through Made().
 */
#include "engine/render/mesh.h"

#include "engine/core/scratch.h"
#include "engine/render/detail/renderer_grid.h"

DESCRIBE(Mesh) {}

Mesh::~Mesh() = default;

uint32_t Mesh::NextSortNumber() {
    static uint32_t last = 0;
    return ++last;
}

// The work is taken out of `make` before it runs, so that a getter called within it does not start
// it again. With reliedOn cleared meanwhile, bounds fitted by the work neither count as varying
// nor stir the renderers; the promised ones are put back afterwards.
void Mesh::MakeNow() {
    const Bounds size = bounds;
    const bool relied = std::exchange(reliedOn, false);
    std::exchange(make, nullptr)();
    bounds = size, reliedOn = relied;
}

void Mesh::SetBounds(const Bounds& next) {
    // Equal bounds leave reliedOn as it is. Others matter only if somebody relied on the old ones:
    // then boundsVary stays set and RelyOnBounds answers false from now on.
    if (std::exchange(bounds, next) == next || !std::exchange(reliedOn, false)) return;
    boundsVary = true;
    RendererGrid::StirAllOf(*this);
}

Ref<Mesh> Mesh::Copy() const {
    Made();
    Ref<Mesh> copy = New<Mesh>();
    copy->name = name;
    copy->positions = positions, copy->normals = normals, copy->tangents = tangents, copy->colors = colors, copy->uvs = uvs;
    copy->parts = parts, copy->bounds = bounds, copy->vertexCount = vertexCount;
    return copy;
}

void Mesh::SetPositions(std::vector<Vector3> next) {
    positions = std::move(next);
    const auto count = static_cast<int>(positions.size());
    // Another count outdates the second stream and the indices too: after going from 4 vertices to
    // 3, Check must look for an index 3, and it skips the indices unless indicesChanged is set.
    if (std::exchange(vertexCount, count) != count) changed = indicesChanged = true;
    moved = true;
    FitBounds();
}

void Mesh::MoveVertices(std::span<const Vector3> next) {
    if (std::ssize(next) != VertexCount()) throw std::logic_error("the mesh " + name + " has another number of vertices");
    positions.assign(next.begin(), next.end());
    moved = true;
}

void Mesh::TurnNormals(std::span<const Vector3> next) {
    // Work still put off would later overwrite these normals, so it is done first.
    Made();
    normals.assign(next.begin(), next.end());
    moved = true;
}

void Mesh::ChangeVertices(size_t first, std::span<const Corner> next) {
    Made();
    for (size_t i = 0; i < next.size(); ++i) {
        const size_t at = first + i;
        std::tie(positions.at(at), normals.at(at), tangents.at(at), colors.at(at)) =
            std::tie(next[i].position, next[i].normal, next[i].tangent, next[i].color);
    }
    // An empty range means that nothing waits. Otherwise one range spans both: 2 to 4, then 10 to
    // 12, become 2 to 12, and those between are sent again.
    const bool isFirst = changedFrom == changedTo;
    changedFrom = isFirst ? first : std::min(changedFrom, first);
    changedTo = isFirst ? first + next.size() : std::max(changedTo, first + next.size());
}

// Leaves empty lists beside the old vertexCount, so SetLists has to follow before the mesh is
// used.
Mesh::Lists Mesh::TakeLists() {
    Made();
    if (parts.empty()) parts.emplace_back();
    return {std::move(positions), std::move(normals), std::move(tangents),
            std::move(colors),    std::move(uvs),     std::move(parts.front().indices)};
}

void Mesh::SetLists(Lists next) {
    normals = std::move(next.normals), tangents = std::move(next.tangents), colors = std::move(next.colors);
    uvs = std::move(next.uvs);
    // SetPositions raises this only when the count differs; new colors for as many vertices would
    // not be sent.
    changed = true;
    SetPositions(std::move(next.positions));
    SetPart(0, std::move(next.indices));
}

void Mesh::SetPart(int part, std::vector<uint32_t> indices, Topology topology) {
    if (part >= static_cast<int>(parts.size())) parts.resize(static_cast<size_t>(part) + 1);
    parts.at(static_cast<size_t>(part)) = {std::move(indices), topology};
    indicesChanged = true;
}

void Mesh::FitBounds() {
    if (positions.empty()) return SetBounds({});
    Vector3 low = positions[0], high = low;
    for (Vector3 position : positions) low = Min(low, position), high = Max(high, position);
    SetBounds(Bounds::Between(low, high));
}

void Mesh::MakeNormals() {
    std::vector<Vector3> next = std::move(normals);
    next.assign(positions.size(), {});
    for (const Part& part : parts)
        for (size_t i = 0; part.topology == Topology::Triangles && i + 2 < part.indices.size(); i += 3) {
            const uint32_t a = part.indices[i], b = part.indices[i + 1], c = part.indices[i + 2];
            const Vector3 normal =
                Cross(positions.at(b) - positions.at(a), positions.at(c) - positions.at(a));  // as long as the triangle is large
            next[a] += normal, next[b] += normal, next[c] += normal;
        }
    for (Vector3& normal : next) {
        const float length = normal.Length();
        // The sum is zero for a vertex that is in no triangle or only in flat ones; dividing would
        // give no number.
        normal = length > 0 ? normal / length : Vector3::Up();
    }
    SetNormals(std::move(next));
}

void Mesh::Clear() {
    SetPositions({});
    normals.clear(), tangents.clear(), colors.clear(), parts.clear();
    for (auto& channel : uvs) channel.clear();
    indicesChanged = true;
}

const GpuMesh& Mesh::Gpu() {
    Made();
    // The flags begin raised, so the first call creates gpu. A later upload may replace it: don't
    // keep the reference beyond the next call.
    if (moved || changed || indicesChanged || changedFrom != changedTo) Upload();
    return *gpu;
}

void Mesh::Check() const {
    auto check = [&](size_t count) {
        if (count != 0 && count != positions.size())
            throw std::logic_error("the mesh " + name + " has vertices without all their parts");
    };
    check(normals.size()), check(tangents.size()), check(colors.size());
    for (const auto& channel : uvs) check(channel.size());
    // Moving vertices alone cannot make an index wrong, so the long walk is spared in frames that
    // only move them.
    if (!indicesChanged) return;
    for (const Part& part : parts)
        for (uint32_t index : part.indices)
            if (index >= positions.size()) throw std::logic_error("the mesh " + name + " has a triangle without a vertex");
}

namespace {

// A stream of floats from lists of equal length. What a mesh does not have is left out.
struct VertexStream {
    struct Source {
        const float* from;
        int numbers;
    };
    Scratch<GpuMesh::Field> fields;
    Scratch<Source> sources;
    int numbers = 0;
    uint32_t layout = 0;

    template <class T>
    void Add(VertexPart part, const std::vector<T>& values) {
        if (values.empty()) return;
        constexpr int size = sizeof(T) / sizeof(float);
        // The offset is in bytes. With three floats each for position and normal, the normal
        // begins at 12 and the tangent at 24.
        fields.push_back({part, size, numbers * 4});
        sources.push_back({reinterpret_cast<const float*>(values.data()), size});
        numbers += size;
        layout |= 1u << static_cast<int>(part);
    }
    // Until the next call.
    const float* Put(size_t first, size_t end) const {
        [[clang::no_destroy]] static std::vector<float> all;
        // The buffer only grows and both streams share it, so each result must be handed on before
        // the next Put. Vertex `first` lands at its start.
        all.resize(std::max(all.size(), (end - first) * static_cast<size_t>(numbers)));
        float* to = all.data();
        for (size_t vertex = first; vertex < end; ++vertex)
            for (const Source& source : sources)
                to = std::copy_n(source.from + vertex * static_cast<size_t>(source.numbers), source.numbers, to);
        return all.data();
    }
};

}  // namespace

void Mesh::Upload() {
    Check();
    VertexStream moving, rest;
    moving.Add(VertexPart::Position, positions);
    moving.Add(VertexPart::Normal, normals);
    moving.Add(VertexPart::Tangent, tangents);
    rest.Add(VertexPart::Color, colors);
    for (int i = 0; i < static_cast<int>(uvs.size()); ++i)
        rest.Add(static_cast<VertexPart>(static_cast<int>(VertexPart::Uv0) + i), uvs[static_cast<size_t>(i)]);

    // A list that appears or vanishes changes the layout. The new GpuMesh holds nothing yet, so
    // all flags are raised again.
    if (const uint32_t next = moving.layout | rest.layout; !gpu || next != layout) {
        gpu = std::make_unique<GpuMesh>(rest.fields, rest.numbers * 4, moving.fields, moving.numbers * 4);
        layout = next;
        moved = changed = indicesChanged = true;
    }
    // The range is cut to the count, as the mesh may have shrunk since. It serves only a stream
    // that is not sent whole.
    const size_t count = positions.size(), from = std::exchange(changedFrom, 0), to = std::min(std::exchange(changedTo, 0), count);
    if (std::exchange(moved, false) && count) gpu->SetMoving(moving.Put(0, count), count);
    else if (from < to) gpu->ChangeMoving(moving.Put(from, to), from, to - from);
    if (std::exchange(changed, false)) gpu->SetVertices(rest.Put(0, count), count);
    else if (from < to) gpu->ChangeVertices(rest.Put(from, to), from, to - from);
    if (std::exchange(indicesChanged, false)) {
        Scratch<uint32_t> all;
        for (Part& part : parts) {
            // Parts lie one after another: with 6 and 3 indices, the second has first 6 and count
            // 3. The indices stay as they are, since all parts share the vertices.
            part.first = static_cast<int>(all.size());
            part.count = static_cast<int>(part.indices.size());
            all.insert(all.end(), part.indices.begin(), part.indices.end());
        }
        gpu->SetIndices(all);
    }
}
