// Normals from the triangles alone would show every seam of a mesh, and lose its shading where nothing has happened to it.
#include <bit>

#include "engine/render/mesh.h"
#include "vehicle/damage_fx/damage/damage.h"

namespace {

// Equal positions must give equal hashes. The exact bits count, so vertices that differ by the
// slightest rounding are different places.
struct PositionHash {
    size_t operator()(Vector3 position) const {
        size_t hash = 0;
        for (const float part : {position.x, position.y, position.z})
            hash = hash * 1000003 ^ std::bit_cast<uint32_t>(part + 0.f);  // the sum makes -0 a 0
        return hash;
    }
};

Vector3 AlongArc(Vector3 from, Vector3 to, float share) {
    return (Slerp(Quaternion(), Quaternion::FromTo(from, to), share) * from).Normalized();
}

}  // namespace

// Groups the vertices at one place by their normals. Four at one corner with normals up, up, left,
// left give two groups, so the hard edge between them survives the welding.
Torvex_Damage::SeamGroups Torvex_Damage::BuildSeamNormalGroups(std::span<const Vector3> vertices,
                                                               std::span<const Vector3> normals) {
    if (vertices.size() != normals.size()) return {};
    std::unordered_map<Vector3, int, PositionHash> firstAt(vertices.size());
    std::map<int, SeamGroups> clustersAt;  // of the places with several vertices, by the first of them
    for (int i = 0; i < std::ssize(vertices); ++i) {
        const auto [place, isNew] = firstAt.try_emplace(vertices[i], i);
        if (isNew) continue;
        SeamGroups& clusters = clustersAt[place->second];
        // The first vertex of a place joins only when a second turns up, so single ones need no
        // cluster.
        if (clusters.empty()) clusters.push_back({place->second});
        const auto agrees = [&](const std::vector<int>& cluster) {
            // Compared with the cluster's first normal, not its latest, so small differences
            // cannot add up. For unit normals the limit is about 2.6 degrees.
            return Dot(normals[cluster[0]], normals[i]) >= SEAM_NORMAL_AGREEMENT;
        };
        if (const auto cluster = std::ranges::find_if(clusters, agrees); cluster != clusters.end()) cluster->push_back(i);
        else clusters.push_back({i});
    }
    SeamGroups groups;
    for (auto& [first, clusters] : clustersAt)
        for (std::vector<int>& cluster : clusters)
            if (cluster.size() > 1) groups.push_back(std::move(cluster));
    return groups;
}

void Torvex_Damage::BuildAllSeamNormalGroups() {
    seamNormalGroups.assign(meshFilters.size(), {});
    for (int i = 0; i < std::min({meshFilters.Count(), originalMeshData.Count(), authoredNormals.Count()}); ++i)
        seamNormalGroups[i] = BuildSeamNormalGroups(originalMeshData[i].meshVerts, authoredNormals[i]);
}

void Torvex_Damage::RecalculateMeshNormals(Mesh& mesh, int meshIndex) {
    mesh.MakeNormals();
    const int known = std::min({authoredNormals.Count(), originalMeshData.Count(), damagedMeshData.Count()});
    if (!preserveAuthoredNormals || meshIndex < 0 || meshIndex >= known) return;
    const size_t count = mesh.Normals().size();
    // The loops in the helpers index all these lists by vertex without checks. If a length
    // differs, the plain recalculated normals stay.
    if (authoredNormals[meshIndex].size() != count || originalMeshData[meshIndex].meshVerts.size() != count ||
        damagedMeshData[meshIndex].meshVerts.size() != count)
        return;
    normalBuffer = mesh.Normals();
    // Welding comes first: blending then gives unmoved vertices exactly their authored normals,
    // even where a seam partner has moved. Both work in place on normalBuffer.
    if (weldSeamNormals) WeldSeams(meshIndex);
    BlendWithAuthoredNormals(meshIndex);
    mesh.TurnNormals(normalBuffer);
}

void Torvex_Damage::WeldSeams(int meshIndex) {
    if (seamNormalGroups.empty()) BuildAllSeamNormalGroups();
    if (meshIndex >= seamNormalGroups.Count()) return;
    for (const std::vector<int>& group : seamNormalGroups[meshIndex]) {
        Vector3 sum;
        for (const int vertex : group) sum += normalBuffer[vertex];
        // Opposite normals cancel out and leave no direction to share, so such a group keeps its
        // own.
        if (sum.LengthSquared() < 1e-12f) continue;
        for (const int vertex : group) normalBuffer[vertex] = sum.Normalized();
    }
}

void Torvex_Damage::BlendWithAuthoredNormals(int meshIndex) {
    constexpr float kUnmoved = 1e-10f;  // m²
    // The lower limit keeps the division below from meeting 0 when no blending is wanted.
    const float range = std::max(normalDeformBlendRange, 0.0001f);
    const std::vector<Vector3>& authored = authoredNormals[meshIndex];
    const List<Vector3>& original = originalMeshData[meshIndex].meshVerts;
    const List<Vector3>& damaged = damagedMeshData[meshIndex].meshVerts;
    for (size_t i = 0; i < normalBuffer.size(); ++i) {
        const float moved = (damaged[i] - original[i]).LengthSquared();
        // With the default range of 0.1 m, a vertex moved by 0.025 m turns a quarter of the way to
        // its recalculated normal. From 0.1 m on it keeps that one entirely.
        if (moved <= kUnmoved) normalBuffer[i] = authored[i];
        else if (moved < range * range) normalBuffer[i] = AlongArc(authored[i], normalBuffer[i], std::sqrt(moved) / range);
    }
}
