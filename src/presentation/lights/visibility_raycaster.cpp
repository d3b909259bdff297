/*
 * Casts rays from the eye of the camera about to draw to a few points on each entry's collider,
 * and enables or disables the entry's renderer by how many get through. Init takes the entries
 * from the car's references, and the test runs from the subscription that enabling adds and
 * disabling clears. The outcome lives in the renderer's own enabled flag, so each camera
 * overwrites the answer of the one before it.
 */
#include "presentation/lights/visibility_raycaster.h"

#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"

DESCRIBE(VisibilityRaycaster) {}

namespace {

// The middle and the six poles of a sphere, the corners of a box; nothing of other shapes.
std::vector<Vector3> SamplePoints(const Ref<Collider>& collider) {
    const Bounds box = collider->GetBounds();
    std::vector<Vector3> points;
    if (const Ref<SphereCollider> sphere = collider.As<SphereCollider>()) {
        // Scale is read from x alone, so the poles fit a uniformly scaled sphere.
        const float radius = sphere->Radius() * sphere->transform->Scale().x;
        points.push_back(box.center);
        for (Vector3 axis : {Vector3::Right(), Vector3::Up(), Vector3::Forward()})
            points.insert(points.end(), {box.center + axis * radius, box.center - axis * radius});
    } else if (collider.As<BoxCollider>()) {
        // The three bits of the number choose low or high on each axis: corner 5 is binary 101, so
        // high x, low y, high z.
        for (int corner = 0; corner < 8; ++corner)
            points.push_back(box.Low() + box.Size() * Vector3{float(corner & 1), float(corner >> 1 & 1), float(corner >> 2)});
    }
    return points;
}

bool CanBeSeen(Vector3 eye, Vector3 point, const VisibilityRaycasterEntry& entry) {
    constexpr float kBeyond = 0.1f;  // m
    RayHit hit;
    // A point is seen when the ray meets nothing or meets the entry's own collider first. The
    // layers of the entry are widened by one more that also blocks the view.
    return !Physics::Raycast({eye, (point - eye).Normalized()}, hit, Distance(eye, point) + kBeyond,
                             entry.LayerMask | LayerMask({"Dravik"})) ||
           hit.collider == entry.Collider;
}

}  // namespace

void VisibilityRaycaster::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    CarComponent::Init(controller, isRaceScene);
    entries = controller->Get<CarReferenceHolderOnCarPrefab>()->visibilityRaycasterColliders;
}

void VisibilityRaycaster::OnEnableInit() {
    subscriptions.Add(Camera::OnBeforeRender, Bind<&VisibilityRaycaster::UpdateEntryVisibility>(this));
}
void VisibilityRaycaster::OnDisableInit() { subscriptions.Clear(); }

void VisibilityRaycaster::UpdateEntryVisibility(Camera& camera) {
    const Vector3 eye = camera.transform->Position();
    for (const VisibilityRaycasterEntry& entry : entries) {
        if (!entry.Collider || !entry.Renderer) continue;
        const auto seen =
            std::ranges::count_if(SamplePoints(entry.Collider), [&](Vector3 at) { return CanBeSeen(eye, at, entry); });
        // One visible point is not enough, two are. A collider that yields no sample points counts
        // 0, so its renderer goes off.
        entry.Renderer->SetEnabled(seen > 1);
    }
}

bool VisibilityRaycaster::IsSphereColliderTrigger(const Camera& camera, const SphereCollider& sphere, Vector3 center,
                                                  uint32_t layers) {
    const Vector3 eye = camera.transform->Position();
    std::array<RayHit, 16> hits;
    const int count = Physics::SphereCastAll({eye, (center - eye).Normalized()}, sphere.Radius(), hits, Distance(eye, center),
                                             layers, Triggers::Include);
    // Just the first count elements were filled, so the search must not run to the array's end.
    return std::any_of(hits.begin(), hits.begin() + count, [&](const RayHit& hit) { return hit.collider == &sphere; });
}
