#include "engine/camera/parts/camera_follow.h"

DESCRIBE(CameraFollow) {
    FIELD(followOffset);
    FIELD(rotationDamping);
    FIELD(heightDamping);
    FIELD(steepestSlope);
}

void CameraFollow::Move(VirtualCamera& camera, CameraState& state, const CameraFrame& frame) {
    const Ref<Transform> target = camera.FollowTarget();
    if (!target) return;
    const Vector3 at = target->Position(), forward = target->Forward();
    const bool hasHeading = forward.Flat().Length() > 0.3f;  // not while it points at the sky
    const float slope = Clamp(PitchOf(forward), -steepestSlope, steepestSlope);
    if (frame.fresh) {
        yaw.Snap(YawOf(forward));
        pitch.Snap(slope);
        height.Snap(at.y);
    } else {
        yaw.StepAngle(hasHeading ? YawOf(forward) : yaw.wanted, rotationDamping.y, frame.seconds);
        pitch.Step(slope, rotationDamping.x, frame.seconds);
        height.Step(at.y, heightDamping, frame.seconds);
    }
    state.rawOrientation = Quaternion::Euler(pitch.value, yaw.value, 0);
    state.rawPosition = Vector3{at.x, height.value, at.z} + state.rawOrientation * followOffset;
}
