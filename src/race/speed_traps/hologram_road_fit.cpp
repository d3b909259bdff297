#include "race/speed_traps/hologram_road_fit.h"

#include "engine/physics/physics.h"
#include "engine/render/camera.h"

DESCRIBE(HologramRoadFit) {
    FIELD(panel);
    FIELD(floor);
    FIELD(groundMask);
    FIELD(roadSideMask);
    FIELD(groundProbeHeight);
    FIELD(groundProbeLength);
    FIELD(sideMargin);
    FIELD(halfWidthRange);
    FIELD(fallbackHalfWidth);
    FIELD(fitOnEnable);
    FIELD(faceMainCamera);
}

void HologramRoadFit::OnEnable() {
    if (fitOnEnable) Fit();
}

void HologramRoadFit::Fit() {
    constexpr float kSideProbeHeight = 0.6f;  // m
    const Transform& parent = *transform->Parent();
    RayHit ground;
    if (!Physics::Raycast({parent.Position() + Vector3::Up() * groundProbeHeight, -Vector3::Up()}, ground, groundProbeLength,
                          groundMask))
        ground = {.point = parent.Position(), .normal = Vector3::Up()};

    Vector3 forward = ProjectOnPlane(parent.Forward(), ground.normal).Normalized();
    const Ref<Camera> camera = faceMainCamera ? Camera::Main() : nullptr;
    if (camera && Dot(forward, ground.point - camera->transform->Position()) < 0) forward = -forward;

    const Vector3 right = Cross(ground.normal, forward);
    const Vector3 probe = ground.point + ground.normal * kSideProbeHeight;
    const float toLeft = SideDistance(probe, -right), toRight = SideDistance(probe, right);

    transform->SetPose(ground.point + right * (toRight - toLeft) / 2, Quaternion::LookRotation(forward, ground.normal));
    transform->SetLocalScale({1 / parent.Scale().x, 1 / parent.Scale().y, 1 / parent.Scale().z});
    for (const Ref<Transform>& strip : {panel, floor})
        strip->SetLocalScale({toLeft + toRight - 2 * sideMargin, strip->LocalScale().y, 1});
}

float HologramRoadFit::SideDistance(Vector3 origin, Vector3 direction) const {
    RayHit edge;
    if (!Physics::Raycast({origin, direction}, edge, halfWidthRange.y, roadSideMask)) return fallbackHalfWidth;
    return std::max(edge.distance, halfWidthRange.x);
}
