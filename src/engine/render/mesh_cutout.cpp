/*
 * Builds a mesh from those triangles of `whole` that lie within the chosen boxes. OnLoaded only
 * notes the bounds and puts Build off until somebody looks at the lists. Build first cuts the
 * triangles along all planes of all boxes, after which each lies on one side of every plane, then
 * asks Holds about their middles and numbers the vertices that remain anew.
 */
#include "engine/render/mesh_cutout.h"

DESCRIBE(MeshCutout::Box) {
    FIELD(low);
    FIELD(high);
}
DESCRIBE(MeshCutout) {
    FIELD(whole);
    FIELD(within);
    FIELD(without);
    FIELD(liningPart);
}

namespace {

// A mesh's triangles, which can be cut along planes.
class CutTriangles {
public:
    struct Vertex {
        Vector3 position, normal;
        Vector4 uv;
    };
    struct Triangle {
        size_t part;
        std::array<uint32_t, 3> corners;
    };
    std::vector<Vertex> vertices;
    std::vector<Triangle> triangles;

    explicit CutTriangles(const Mesh& mesh) {
        for (size_t i = 0; i < mesh.Positions().size(); ++i)
            vertices.push_back({mesh.Positions()[i], mesh.Normals().at(i), mesh.Uvs().empty() ? Vector4() : mesh.Uvs()[i]});
        for (size_t part = 0; part < mesh.Parts().size(); ++part) {
            const std::vector<uint32_t>& all = mesh.Parts()[part].indices;
            for (size_t i = 0; i + 2 < all.size(); i += 3) triangles.push_back({part, {all[i], all[i + 1], all[i + 2]}});
        }
    }

    // Each triangle that crosses the plane becomes three that don't.
    void CutAt(int axis, float level) {
        const auto height = [&](uint32_t vertex) { return vertices[vertex].position[axis] - level; };
        // Keyed by the edge with its smaller number first, so that two triangles sharing an edge
        // also share the new vertex and no gap opens.
        std::map<std::pair<uint32_t, uint32_t>, uint32_t> crossings;
        const auto crossing = [&](uint32_t a, uint32_t b) {
            const auto [found, isNew] = crossings.try_emplace(std::minmax(a, b), vertices.size());
            // Heights 1 and -3 give a share of 0.25. The two ends lie on different sides, so the
            // divisor is not zero.
            if (isNew) vertices.push_back(Between(vertices[a], vertices[b], height(a) / (height(a) - height(b))));
            return found->second;
        };
        // The list is emptied first, since the pieces are pushed into it during the loop.
        for (auto [part, corners] : std::exchange(triangles, {})) {
            const auto isBelow = [&](uint32_t vertex) { return height(vertex) < 0; };
            const auto below = std::ranges::count_if(corners, isBelow);
            if (below == 0 || below == 3) {
                triangles.push_back({part, corners});
                continue;
            }
            // Turns the corner that is alone on its side to the front: if only 7 of 5, 6, 7 is
            // below, they become 7, 5, 6. Turning keeps the triangle's facing.
            std::ranges::rotate(corners, std::ranges::find(corners, below == 1, isBelow));
            const auto [alone, b, c] = corners;
            const uint32_t towardsB = crossing(alone, b), towardsC = crossing(alone, c);
            // The tip, then the remaining four-sided piece as two triangles, all in the old
            // direction.
            triangles.insert(triangles.end(),
                             {{part, {alone, towardsB, towardsC}}, {part, {towardsB, b, c}}, {part, {towardsB, c, towardsC}}});
        }
    }

private:
    static Vertex Between(const Vertex& a, const Vertex& b, float share) {
        return {Lerp(a.position, b.position, share), Lerp(a.normal, b.normal, share).Normalized(), a.uv + (b.uv - a.uv) * share};
    }
};

}  // namespace

void MeshCutout::OnLoaded() {
    // The bounds remain those of the whole mesh, even where less is left.
    MakeWhenNeeded(whole->GetBounds(), [this] { Build(); });
}

bool MeshCutout::Holds(Vector3 point) const {
    const auto contains = [&](const Box& box) { return Bounds::Between(box.low, box.high).Contains(point); };
    // A box in `without` wins over one in `within`.
    return (within.empty() || std::ranges::any_of(within, contains)) && std::ranges::none_of(without, contains);
}

void MeshCutout::Build() {
    CutTriangles cut(*whole);
    for (const List<Box>* boxes : {&within, &without})
        for (const Box& box : *boxes)
            for (int axis = 0; axis < 3; ++axis)
                for (const float level : {box.low[axis], box.high[axis]}) cut.CutAt(axis, level);

    std::vector<Vector3> places, facings;
    std::vector<Vector4> texturePlaces;
    // Keyed by cut vertex and side: the lining needs vertices of its own because its normals point
    // the other way.
    std::map<std::pair<uint32_t, bool>, uint32_t> numbers;
    const auto take = [&](uint32_t vertex, bool isFromBehind) {
        const auto [number, isNew] = numbers.try_emplace({vertex, isFromBehind}, places.size());
        if (!isNew) return number->second;
        places.push_back(cut.vertices[vertex].position);
        facings.push_back(cut.vertices[vertex].normal * (isFromBehind ? -1 : 1));
        texturePlaces.push_back(cut.vertices[vertex].uv);
        return number->second;
    };
    List<std::vector<uint32_t>> taken(whole->Parts().size());
    for (const auto& [part, corners] : cut.triangles) {
        const auto [a, b, c] = corners;
        // After the cuts no box boundary runs through a triangle, so its middle speaks for all of
        // it.
        if (!Holds((cut.vertices[a].position + cut.vertices[b].position + cut.vertices[c].position) / 3)) continue;
        for (const uint32_t vertex : {a, b, c}) taken[part].push_back(take(vertex, false));
        if (liningPart < 0) continue;
        // Swapping two corners makes it face the other way. liningPart must be one of the whole
        // mesh's parts, as `taken` has no more.
        for (const uint32_t vertex : {a, c, b}) taken[liningPart].push_back(take(vertex, true));
    }
    SetPositions(std::move(places));
    SetNormals(std::move(facings));
    SetUvs(0, std::move(texturePlaces));
    // Parts left without triangles are set too, so that part numbers still match the materials.
    for (int part = 0; part < taken.Count(); ++part) SetPart(part, std::move(taken[part]));
}
