/*
 * Turns boxes and collision meshes into a navigation mesh and finds ways on it. The first question
 * gathers all shapes into one heap of triangles, has Recast reduce them to walkable polygons and
 * hands these to Detour. The result is kept for all later questions, even when it is a failure,
 * and then every place counts as off the mesh. NavMesh goes through the meshes in use to find the
 * one under a place.
 */
#include "engine/navigation/nav_mesh.h"

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include "engine/physics/collider.h"

DESCRIBE(NavMeshData::Block) {
    FIELD(center);
    FIELD(size);
}
DESCRIBE(NavMeshData) {
    FIELD(blocks);
    FIELD(meshes);
    FIELD(agentRadius);
    FIELD(agentHeight);
    FIELD(highestStep);
    FIELD(steepestSlope);
    FIELD(cell);
}

namespace {

// Detour takes no polygons with more corners than this.
constexpr int kCornersOfPolygon = 6;
constexpr int kLongestWay = 1024;    // polygons
constexpr float kCellHeight = 0.1f;  // m

// What Recast allocates must go back through its own free functions, so the deleter is handed over
// with each pointer.
template <class T>
using RecastOwned = std::unique_ptr<T, void (*)(T*)>;

struct Ground {
    std::vector<Vector3> vertices;
    std::vector<int> triangles;

    void Add(std::span<const Vector3> more, std::span<const int> corners) {
        // Corners count from the start of their own shape, so they are shifted by the vertices
        // already there: with 8 present, corner 2 becomes 10. This must come before the insertion,
        // which changes that number.
        for (int corner : corners) triangles.push_back(corner + static_cast<int>(vertices.size()));
        vertices.insert(vertices.end(), more.begin(), more.end());
    }
    // Its top and its walls.
    void Add(const NavMeshData::Block& block) {
        // Bits 0, 1 and 2 of a corner's index choose the high side in x, y and z: corner 6 is low
        // in x, high in y and z. The order of corners makes the top face upwards, without which
        // Recast would not take it for walkable.
        constexpr int kFaces[] = {2, 6, 7, 2, 7, 3, 0, 2, 3, 0, 3, 1, 5, 7, 6, 5, 6, 4, 4, 6, 2, 4, 2, 0, 1, 3, 7, 1, 7, 5};
        Vector3 corners[8];
        for (int i = 0; i < 8; ++i)
            for (int axis = 0; axis < 3; ++axis)
                corners[i][axis] = block.center[axis] + block.size[axis] * (i >> axis & 1 ? 0.5f : -0.5f);
        Add(corners, kFaces);
    }
};

// The library's steps from triangles over columns and regions to polygons. None when there is no room anywhere.
RecastOwned<rcPolyMesh> WalkablePolygons(const NavMeshData& data, const Ground& ground) {
    constexpr int kSmallestRegion = 16, kMergedRegion = 400, kLongestEdge = 0;  // cells; 0: any
    constexpr float kEdgeError = 1.3f;                                          // cells
    // Reads the vectors as packed floats. There must be at least one vertex; GetBaked does not
    // call this without triangles.
    const float* vertices = &ground.vertices[0].x;
    const int vertexCount = static_cast<int>(ground.vertices.size()),
              triangleCount = static_cast<int>(ground.triangles.size()) / 3;
    // The height is rounded up so that the agent surely fits. The defaults of 3 m and 0.4 m give
    // 30 and 4 cells.
    const int height = CeilToInt(data.agentHeight / kCellHeight), step = RoundToInt(data.highestStep / kCellHeight);
    float low[3], high[3];
    int columns = 0, rows = 0;
    rcCalcBounds(vertices, vertexCount, low, high);
    // Leaves headroom for the agent above the highest ground.
    high[1] += data.agentHeight;
    rcCalcGridSize(low, high, data.cell, &columns, &rows);

    rcContext context(false);
    const RecastOwned<rcHeightfield> solid(rcAllocHeightfield(), rcFreeHeightField);
    const RecastOwned<rcCompactHeightfield> open(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
    const RecastOwned<rcContourSet> outlines(rcAllocContourSet(), rcFreeContourSet);
    RecastOwned<rcPolyMesh> polygons(rcAllocPolyMesh(), rcFreePolyMesh);
    // Starts as zeros, which mean not walkable. The marking below only sets the triangles that are
    // flat enough and leaves the others alone; those still count as obstacles.
    std::vector<unsigned char> areas(ground.triangles.size() / 3);
    rcMarkWalkableTriangles(&context, data.steepestSlope, vertices, vertexCount, ground.triangles.data(), triangleCount,
                            areas.data());
    // Each step works on what the one before has made, and the first failure skips the rest.
    // Eroding keeps the agent's centre away from walls: a radius of 1.2 m over cells of 0.4 m
    // takes off 3 cells. Monotone regions need no distance field first.
    const bool isMade = rcCreateHeightfield(&context, *solid, columns, rows, low, high, data.cell, kCellHeight) &&
                        rcRasterizeTriangles(&context, vertices, vertexCount, ground.triangles.data(), areas.data(),
                                             triangleCount, *solid, step) &&
                        rcBuildCompactHeightfield(&context, height, step, *solid, *open) &&
                        rcErodeWalkableArea(&context, CeilToInt(data.agentRadius / data.cell), *open) &&
                        rcBuildRegionsMonotone(&context, *open, 0, kSmallestRegion, kMergedRegion) &&
                        rcBuildContours(&context, *open, kEdgeError, kLongestEdge, *outlines) &&
                        rcBuildPolyMesh(&context, *outlines, kCornersOfPolygon, *polygons);
    if (!isMade || polygons->npolys == 0) polygons.reset();
    return polygons;
}

}  // namespace

// The query keeps a pointer to the mesh beside it, so this must not be moved, and the mesh is
// declared first in order to be destroyed last.
struct NavMeshData::Baked {
    dtNavMesh mesh;
    dtNavMeshQuery query;
    dtQueryFilter everything;
    bool isUsable = false;

    bool Take(const rcPolyMesh& polygons) {
        // The default filter only lets polygons pass that have some flag set, and Recast leaves
        // the flags at zero.
        std::fill_n(polygons.flags, polygons.npolys, 1);
        dtNavMeshCreateParams tile{.verts = polygons.verts,
                                   .vertCount = polygons.nverts,
                                   .polys = polygons.polys,
                                   .polyFlags = polygons.flags,
                                   .polyAreas = polygons.areas,
                                   .polyCount = polygons.npolys,
                                   .nvp = polygons.nvp,
                                   .cs = polygons.cs,
                                   .ch = polygons.ch};
        rcVcopy(tile.bmin, polygons.bmin);
        rcVcopy(tile.bmax, polygons.bmax);
        unsigned char* bytes = nullptr;
        int size = 0;
        // With this flag the mesh takes over the bytes and frees them itself. The query gets room
        // for 4096 search nodes.
        return dtCreateNavMeshData(&tile, &bytes, &size) && dtStatusSucceed(mesh.init(bytes, size, DT_TILE_FREE_DATA)) &&
               dtStatusSucceed(query.init(&mesh, kLongestWay * 4));
    }

    // Moves the place onto the polygon. 0 when there is none within reach.
    dtPolyRef Nearest(Vector3& place, float reach) const {
        // The place is overwritten with the result, so the search works from a copy. The reach
        // counts in each direction along every axis.
        const Vector3 asked = place, extents = Vector3::One() * reach;
        dtPolyRef polygon = 0;
        if (isUsable) query.findNearestPoly(&asked.x, &extents.x, &everything, &polygon, &place.x);
        return polygon;
    }
};

// Defined here, where Baked is complete, as the unique_ptr needs it to be for deletion.
NavMeshData::NavMeshData() = default;
NavMeshData::~NavMeshData() = default;

NavMeshData::Baked& NavMeshData::GetBaked() {
    if (baked) return *baked;
    // Set before the work begins, so a ground without room is tried and logged only once.
    baked = std::make_unique<Baked>();
    Ground ground;
    for (const Block& block : blocks) ground.Add(block);
    for (const Ref<CollisionMesh>& mesh : meshes) ground.Add(mesh->vertices, mesh->triangles);
    if (!ground.triangles.empty())
        if (const auto polygons = WalkablePolygons(*this, ground)) baked->isUsable = baked->Take(*polygons);
    if (!baked->isUsable) LogError("The navigation mesh " + name + " has no room for an agent");
    return *baked;
}

bool NavMeshData::IsUnder(Vector3 place) { return GetBaked().Nearest(place, agentRadius * 2) != 0; }

List<Vector3> NavMeshData::FindPath(Vector3 from, Vector3 to) {
    constexpr float kGoalReach = 50;  // m that a goal may lie beside the mesh
    const Baked& ways = GetBaked();
    // Both places are moved onto the mesh. With the default radius the start must lie within 2.4 m
    // of it, while the goal may be far off.
    const dtPolyRef first = ways.Nearest(from, agentRadius * 2), last = ways.Nearest(to, kGoalReach);
    if (!first || !last) return {};
    dtPolyRef crossed[kLongestWay];
    int count = 0, cornerCount = 0;
    // When the goal cannot be reached, Detour gives the polygons up to the nearest one it found.
    ways.query.findPath(first, last, &from.x, &to.x, &ways.everything, crossed, &count, kLongestWay);
    List<Vector3> corners;
    // Room for a corner at each crossing and both ends: 5 polygons have 4 crossings, so at most 6
    // corners. The list is cut to the real number afterwards.
    corners.resize(static_cast<size_t>(count) + 2);
    ways.query.findStraightPath(&from.x, &to.x, crossed, count, &corners[0].x, nullptr, nullptr, &cornerCount, corners.Count());
    corners.resize(static_cast<size_t>(cornerCount));
    return corners;
}

List<Ref<NavMeshData>>& NavMesh::InUse() {
    // Never destroyed, so that Remove still works while the program ends.
    [[clang::no_destroy]] static List<Ref<NavMeshData>> all;
    return all;
}

Ref<NavMeshData> NavMesh::Under(Vector3 place) {
    // Where meshes overlap, the one added first wins.
    for (const Ref<NavMeshData>& data : InUse())
        if (data->IsUnder(place)) return data;
    return {};
}
