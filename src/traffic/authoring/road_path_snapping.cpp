// Lays a path's lanes onto the road's surface.
#include "engine/physics/physics.h"
#include "engine/render/mesh_filter.h"
#include "traffic/authoring/road_path.h"

namespace {

constexpr float kLeastUpward = 0.35f;  // of a normal: steeper faces are no road

// How far along the ray it meets the triangle.
std::optional<float> RayTriangleIntersect(const Ray& ray, Vector3 a, Vector3 b, Vector3 c) {
    constexpr float kTiny = 1e-6f;
    const Vector3 toB = b - a, toC = c - a, across = Cross(ray.direction, toC), fromA = ray.origin - a,
                  turned = Cross(fromA, toB);
    const float determinant = Dot(toB, across);
    if (std::abs(determinant) < kTiny) return {};
    const float u = Dot(fromA, across) / determinant, v = Dot(ray.direction, turned) / determinant;
    const float distance = Dot(toC, turned) / determinant;
    if (u < 0 || v < 0 || u + v > 1 || distance <= kTiny) return {};
    return distance;
}

}  // namespace

void RoadPath::SnapAllToRoad() {
    auto lift = [&](Vector3 position) {
        const std::optional<Vector3> surface = TryGetRoadHit(position);
        return Vector3::Up() * (surface ? surface->y + snapOffsetY - position.y : 0);
    };
    RefreshIfEmpty();
    for (RoadLane& lane : lanes) {
        for (BezierPoint& point : lane.bezierPoints) {
            const Vector3 up = lift(point.position);
            point = {point.position + up, point.handleIn + up, point.handleOut + up};
        }
        if (lane.bezierPoints.Count() >= 2) RebuildLaneFromBezier(lane);  // one without a curve has nothing but its waypoints
        for (const Ref<Transform>& waypoint : lane.waypoints)
            if (waypoint) waypoint->SetPosition(waypoint->Position() + lift(waypoint->Position()));
    }
    RebuildLaneConnectors();
}

std::optional<Vector3> RoadPath::TryGetRoadHit(Vector3 position) const {
    const Ray down{position + Vector3::Up() * snapRayHeight, -Vector3::Up()};
    if (useVisualMeshSnap && visualSnapRoot) return TryGetVisualMeshHit(down);
    RayHit hit;
    return Physics::Raycast(down, hit, snapRayDistance, roadLayer) ? std::optional(hit.point) : std::nullopt;
}

std::optional<Vector3> RoadPath::TryGetVisualMeshHit(const Ray& down) const {
    std::optional<float> nearest;
    for (const Ref<MeshFilter>& filter : visualSnapRoot->GetAllInChildren<MeshFilter>(true)) {
        if (!filter->SharedMesh()) continue;
        const Mesh& mesh = *filter->SharedMesh();
        for (const Mesh::Part& part : mesh.Parts())
            for (size_t i = 0; i + 2 < part.indices.size(); i += 3) {
                auto corner = [&](size_t which) { return filter->transform->ToWorld(mesh.Positions()[part.indices[i + which]]); };
                const Vector3 a = corner(0), b = corner(1), c = corner(2);
                const std::optional<float> distance = RayTriangleIntersect(down, a, b, c);
                if (distance && *distance <= nearest.value_or(snapRayDistance) &&
                    Cross(b - a, c - a).Normalized().y >= kLeastUpward)
                    nearest = distance;
            }
    }
    return nearest ? std::optional(down.At(*nearest)) : std::nullopt;
}
