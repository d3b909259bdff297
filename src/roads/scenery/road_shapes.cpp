#include "roads/scenery/road_shapes.h"

#include "engine/physics/collider.h"
#include "models/facets.h"
#include "roads/course/road.h"

namespace {

constexpr float kBarrierHeight = 3;     // m, far more than is seen: no car gets over it
constexpr float kSideHeight = 7;        // m: nor does the camera behind a van get into a tunnel's wall
constexpr float kAsphaltBeyond = 0.4f;  // m past the barrier

int RowsBetween(float from, float to) { return RoundToInt((to - from) / RoadCourse::kStep) + 1; }
float DistanceOfRow(float from, int row) { return from + static_cast<float>(row) * RoadCourse::kStep; }

// Points across and up, drawn along the whole road. The front is to the left of the way that they take.
void Sweep(CollisionMesh& mesh, const RoadCourse& course, const List<Vector2>& points) {
    const int first = mesh.vertices.Count(), rows = RowsBetween(0, course.Length()) - 1, width = points.Count();
    for (int row = 0; row < rows; ++row) {
        const RoadCourse::Place place = course.At(DistanceOfRow(0, row));
        for (const Vector2 point : points) mesh.vertices.push_back(place.Beside(point.x, point.y));
        for (int i = 0; i + 1 < width; ++i) {
            const int here = first + row * width + i, next = first + (row + 1) % rows * width + i;
            mesh.triangles.insert(mesh.triangles.end(), {here, next, next + 1, here, next + 1, here + 1});
        }
    }
}

}  // namespace

void AddAsphalt(Facets& facets, const Road& road, float from, float to) {
    const float half = road.HalfWidth() + kAsphaltBeyond;
    facets.AddGrid(2, RowsBetween(from, to), false, [&](int column, int row) {
        const float distance = DistanceOfRow(from, row), across = column ? half : -half;
        const RoadStructure &before = road.StructureAt(distance - 1), &after = road.StructureAt(distance + 1);
        const bool covered = before.level == RoadLevel::Buried && after.level == RoadLevel::Buried;
        const Color light{covered ? 1.f : 0.f, before.lit && after.lit ? 1.f : 0.f, 0, 1};
        return Facets::Corner{road.Course().At(distance).Beside(across), light, {across, distance}};
    });
}

void AddOutlines(Facets& facets, const Road& road, float from, float to) {
    for (const RoadOutline& outline : road.StructureAt(from).outlines)
        for (const RoadSide side : kRoadSides) {
            const bool left = side == RoadSide::Left;
            facets.AddGrid(outline.points.Count(), RowsBetween(from, to), left, [&](int column, int row) {
                constexpr float kWeathered = 0.93f;  // every other joint is darker: that makes speed seen
                const Vector2 point = outline.points[column];
                const float across = std::max(point.x + (outline.fromMiddle ? 0 : road.HalfWidth()), 0.f);
                const Vector3 position = road.Course().At(DistanceOfRow(from, row)).Beside(left ? -across : across, point.y);
                return Facets::Corner{position, (outline.color * (row % 2 ? kWeathered : 1)).WithAlpha(1), {}, 0, outline.glow};
            });
        }
}

Ref<CollisionMesh> MakeRoadSurface(const Road& road) {
    const Ref<CollisionMesh> mesh = New<CollisionMesh>();
    const float half = road.HalfWidth() + 2;
    Sweep(*mesh, road.Course(), {{-half, 0}, {half, 0}});
    return mesh;
}

Ref<CollisionMesh> MakeRoadBarriers(const Road& road) {
    const Ref<CollisionMesh> mesh = New<CollisionMesh>();
    const float low = -1, high = kBarrierHeight, half = road.HalfWidth();
    Sweep(*mesh, road.Course(), {{-half, kSideHeight}, {-half, low}});
    Sweep(*mesh, road.Course(), {{-Road::kMedian, low}, {-Road::kMedian, high}, {Road::kMedian, high}, {Road::kMedian, low}});
    Sweep(*mesh, road.Course(), {{half, low}, {half, kSideHeight}});
    return mesh;
}
