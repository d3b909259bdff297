/*
 * Pulls a camera along the line towards a pivot above its target, as far as a sphere cast from
 * there finds the way free. It acts at the Aim stage, and between frames it remembers only the
 * share of the distance in use.
 */
#include "engine/camera/parts/camera_clearance.h"

#include "engine/physics/physics.h"

DESCRIBE(CameraClearance) {
    FIELD(layers);
    FIELD(pivotHeight);
    FIELD(radius);
    FIELD(returnTime);
}

void CameraClearance::PostPipelineStageCallback(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                                const CameraFrame& frame) {
    const Ref<Transform> target = camera.FollowTarget();
    if (stage != CameraStage::Aim || !target) return;
    const Vector3 pivot = target->Position() + Vector3::Up() * pivotHeight;
    const Vector3 way = state.rawPosition - pivot;
    const float eased = frame.fresh ? 1 : 1 - (1 - share) * std::exp(-frame.seconds / returnTime);
    // The smaller value wins, so an obstacle shortens the share at once, while growth is eased:
    // from 0.5 it reaches about 0.82 after 0.4 s.
    share = std::min(eased, FreeShare(*target, pivot, way));
    state.rawPosition = pivot + way * share;
}

float CameraClearance::FreeShare(const Transform& target, Vector3 pivot, Vector3 way) const {
    const float length = way.Length();
    if (length < radius) return 1;
    std::array<RayHit, 8> hits;
    const int count = Physics::SphereCastAll({pivot, way / length}, radius, hits, length, layers);
    float free = length;
    // Hits at distance 0 and the target's own parts do not count. A wall 3 m along a way of 6 m
    // gives 0.5.
    for (const RayHit& hit : std::span(hits).first(static_cast<size_t>(count)))
        if (hit.distance > 0 && !hit.collider->transform->IsChildOf(target.Root())) free = std::min(free, hit.distance);
    return free / length;
}
