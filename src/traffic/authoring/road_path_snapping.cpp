// Lays a path's lanes onto the road's surface.
#include "engine/physics/physics.h"
#include "engine/render/mesh_filter.h"
#include "traffic/authoring/road_path.h"

// Solves for the ray's distance and for u and v, the shares of b and c in the point hit, all
// divided by one determinant. A determinant near zero means that the ray runs along the triangle's
// plane or that the triangle has no area. Both faces count as hit, but the normal follows the
// order of the corners, so a face seen from behind gives a normal that points away from the ray's
// origin.
std::optional<RoadPath::Hit> RoadPath::RayTriangleIntersect(const Ray& ray, Vector3 a, Vector3 b, Vector3 c) {
    constexpr float kTiny = 1e-6f;
    const Vector3 toB = b - a, toC = c - a, across = Cross(ray.direction, toC), fromA = ray.origin - a,
                  turned = Cross(fromA, toB);
    const float determinant = Dot(toB, across);
    if (std::abs(determinant) < kTiny) return {};
    const float u = Dot(fromA, across) / determinant, v = Dot(ray.direction, turned) / determinant;
    const float distance = Dot(toC, turned) / determinant;
    if (u < 0 || v < 0 || u + v > 1 || distance <= kTiny) return {};
    return Hit{ray.At(distance), Cross(toB, toC).Normalized(), distance};
}

void RoadPath::SnapAllToRoad() {
    // The change in height, not the height itself, so that it can be added to handles too. With
    // the surface at 1.5, an offset of 0.1 and a point at 2, it is -0.4. Where no road is found it
    // is zero, and the point stays.
    auto lift = [&](Vector3 position) {
        const std::optional<Hit> surface = TryGetRoadHit(position);
        return Vector3::Up() * (surface ? surface->point.y + snapOffsetY - position.y : 0);
    };
    RefreshIfEmpty();
    for (RoadLane& lane : lanes) {
        for (BezierPoint& point : lane.bezierPoints) {
            // Measured at the point and given to both handles alike, which keeps the curve's slope
            // and shape there.
            const Vector3 up = lift(point.position);
            point = {point.position + up, point.handleIn + up, point.handleOut + up};
        }
        if (lane.bezierPoints.Count() >= 2) RebuildLaneFromBezier(lane);  // one without a curve has nothing but its waypoints
        // Each waypoint is measured by itself, since the road may rise or dip between two points
        // of the curve.
        for (const Ref<Transform>& waypoint : lane.waypoints)
            if (waypoint) waypoint->SetPosition(waypoint->Position() + lift(waypoint->Position()));
    }
    // Comes after the loop, when the lanes have their final heights.
    RebuildLaneConnectors();
}

std::optional<RoadPath::Hit> RoadPath::TryGetRoadHit(Vector3 position) const {
    // There is no falling back: if the visual meshes give no hit, physics is not asked.
    return useVisualMeshSnap && visualSnapRoot ? TryGetVisualMeshHit(position) : TryGetPhysicsRoadHit(position);
}

std::optional<RoadPath::Hit> RoadPath::TryGetPhysicsRoadHit(Vector3 position) const {
    RayHit hit;
    if (!Physics::Raycast(SnapRayAt(position), hit, snapRayDistance, roadLayer)) return {};
    return Hit{hit.point, hit.normal, hit.distance};
}

std::optional<RoadPath::Hit> RoadPath::TryGetVisualMeshHit(Vector3 position) const {
    constexpr float kLeastUpward = 0.35f;  // of a normal: steeper faces are no road
    if (!visualSnapRoot) return {};
    std::optional<Hit> nearest;
    for (const Ref<MeshFilter>& filter : visualSnapRoot->GetAllInChildren<MeshFilter>(true)) {
        if (!filter->SharedMesh()) continue;
        const Mesh& mesh = *filter->SharedMesh();
        for (const Mesh::Part& part : mesh.Parts())
            for (size_t i = 0; i + 2 < part.indices.size(); i += 3) {
                auto corner = [&](size_t which) { return filter->transform->ToWorld(mesh.Positions()[part.indices[i + which]]); };
                const std::optional<Hit> hit = RayTriangleIntersect(SnapRayAt(position), corner(0), corner(1), corner(2));
                // Steepness is judged before distance, so a wall or a face turned downwards cannot
                // hide the road beneath it. The limit of 0.35 lets through slopes of up to about
                // 69 degrees.
                if (hit && hit->normal.y >= kLeastUpward && hit->distance <= (nearest ? nearest->distance : snapRayDistance))
                    nearest = hit;
            }
    }
    return nearest;
}
