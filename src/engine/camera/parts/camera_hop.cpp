#include "engine/camera/parts/camera_hop.h"

#include "engine/physics/physics.h"

DESCRIBE(CameraHop) {
    FIELD(layers);
    FIELD(warningTime);
    FIELD(watchRadius);
    FIELD(headroom);
    FIELD(hopTime);
}

void CameraHop::PostPipelineStageCallback(VirtualCamera&, CameraStage stage, CameraState& state, const CameraFrame& frame) {
    if (stage != CameraStage::Body) return;
    const float needed = NeededLift(state.rawPosition);
    lift = frame.fresh ? needed : SmoothDamp(lift, needed, liftVelocity, hopTime, INFINITY, frame.seconds);
    state.rawPosition.y += lift;
}

float CameraHop::NeededLift(Vector3 place) const {
    constexpr float kMargin = 1;  // m beside it
    std::array<Ref<Collider>, 32> near;
    const int count = Physics::OverlapSphere(place, watchRadius, near, layers);
    float needed = 0;
    for (const Ref<Collider>& collider : std::span(near).first(static_cast<size_t>(count))) {
        const Bounds box = collider->GetBounds();
        const Vector3 way = collider->AttachedBody() ? collider->AttachedBody()->Velocity().Flat() * warningTime : Vector3();
        const Vector3 apart = (place - box.center).Flat();
        const Vector3 nearest = apart - way * Clamp01(Dot(apart, way) / std::max(way.LengthSquared(), 0.01f));
        if (std::abs(nearest.x) < box.extents.x + kMargin && std::abs(nearest.z) < box.extents.z + kMargin)
            needed = std::max(needed, box.High().y + headroom - place.y);
    }
    return needed;
}
