#include "vehicle/extras/waypoints.h"

#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "vehicle/core/addon.h"
#include "vehicle/extras/ai.h"

DESCRIBE(Torvex_Waypoint) {}
DESCRIBE(Torvex_AIWaypointsContainer) {
    FIELD(waypoints);
    FIELD(smoothingSubdivisions);
    FIELD(groundOffset);
    FIELD(raycastStartHeight);
    FIELD(groundLayerMask);
}
DESCRIBE(Torvex_AIBrakeZone) { FIELD(targetSpeed); }
DESCRIBE(Torvex_AIBrakeZonesContainer) { FIELD(brakeZones); }

namespace {

Ref<Torvex_AI> DriverOf(const Collider& collider) {
    const Ref<Torvex_CarController> car = collider.GetInParents<Torvex_CarController>();
    return car && car->OtherAddonsManager() ? car->OtherAddonsManager()->AI() : Ref<Torvex_AI>();
}

}  // namespace

Vector3 Torvex_AIWaypointsContainer::CatmullRom(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    return 0.5f *
           (2 * p1 + (p2 - p0) * t + (2 * p0 - 5 * p1 + 4 * p2 - p3) * (t * t) + (3 * p1 - p0 - 3 * p2 + p3) * (t * t * t));
}

void Torvex_AIWaypointsContainer::SmoothWaypoints() {
    List<Vector3> places;
    for (const Ref<Torvex_Waypoint>& waypoint : waypoints)
        if (waypoint) places.push_back(waypoint->transform->Position());
    if (places.size() < 2) return;
    for (; !waypoints.empty(); waypoints.pop_back())
        if (waypoints.back()) DestroyNow(waypoints.back()->object);
    const auto around = [&](int i) { return places[(i + places.Count()) % places.Count()]; };
    for (int i = 0; i < places.Count(); ++i)
        for (int k = 0; k < smoothingSubdivisions; ++k) {
            const Ref<SceneObject> made = SceneObject::Make("Torvex_Waypoint_" + std::to_string(waypoints.size()), transform);
            const float t = static_cast<float>(k) / static_cast<float>(smoothingSubdivisions);
            made->transform->SetPosition(CatmullRom(around(i - 1), around(i), around(i + 1), around(i + 2), t));
            waypoints.push_back(made->Add<Torvex_Waypoint>());
        }
}

void Torvex_AIWaypointsContainer::PlaceWaypointsAboveGround() {
    for (const Ref<Torvex_Waypoint>& waypoint : waypoints) {
        if (!waypoint) continue;
        const Vector3 place = waypoint->transform->Position();
        RayHit hit;
        if (Physics::Raycast({place + Vector3::Up() * raycastStartHeight, -Vector3::Up()}, hit, 2 * raycastStartHeight,
                             groundLayerMask))
            waypoint->transform->SetPosition({place.x, hit.point.y + groundOffset, place.z});
    }
}

void Torvex_AIBrakeZone::OnTriggerStay(Collider& other) {
    const Ref<Torvex_AI> driver = DriverOf(other);
    if (IsEnabled() && driver && Get<BoxCollider>()->GetBounds().Contains(driver->CarController()->transform->Position()))
        driver->EnteredBrakeZone(this);
}

void Torvex_AIBrakeZone::OnTriggerExit(Collider& other) {
    if (const Ref<Torvex_AI> driver = DriverOf(other); IsEnabled() && driver) driver->ExitedBrakeZone();
}

void Torvex_AIBrakeZonesContainer::Awake() {
    for (const Ref<Torvex_AIBrakeZone>& zone : brakeZones)
        if (zone) zone->object->layer = LayerNamed("Ignore Raycast");
}
