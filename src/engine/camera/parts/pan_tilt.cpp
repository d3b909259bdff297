#include "engine/camera/parts/pan_tilt.h"

DESCRIBE(PanTilt) {
    FIELD(panAxis);
    FIELD(tiltAxis);
}

DESCRIBE(PositionComposer) {
    FIELD(targetOffset);
    FIELD(cameraDistance);
}

InputAxis* PanTilt::FindAxis(std::string_view name) {
    if (name == "Look X") return &panAxis;
    return name == "Look Y" ? &tiltAxis : nullptr;
}

void PositionComposer::Move(VirtualCamera& camera, CameraState& state, const CameraFrame&) {
    const Ref<Transform> target = camera.FollowTarget();
    if (!target) return;
    if (const Ref<PanTilt> turned = Get<PanTilt>()) state.rawOrientation = turned->Orientation();
    state.referenceLookAt = target->Position() + target->DirectionToWorld(targetOffset);
    state.rawPosition = *state.referenceLookAt - state.rawOrientation * Vector3::Forward() * cameraDistance;
}
