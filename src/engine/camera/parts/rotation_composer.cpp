#include "engine/camera/parts/rotation_composer.h"

DESCRIBE(RotationComposer) {
    FIELD(targetOffset);
    FIELD(levelOffset);
    FIELD(screenPosition);
    FIELD(damping);
    FIELD(lookaheadTime);
    FIELD(lookaheadSmoothing);
}

void RotationComposer::Move(VirtualCamera& camera, CameraState& state, const CameraFrame& frame) {
    const Ref<Transform> target = camera.LookAtTarget();
    if (!target) return;
    const Quaternion space = levelOffset ? Quaternion::Euler(0, YawOf(target->Forward()), 0) : target->Rotation();
    state.referenceLookAt = Ahead(target->Position() + space * targetOffset, frame);
    const Vector3 direction = *state.referenceLookAt - state.rawPosition;
    const Vector3 wanted = state.AimAt(direction, screenPosition * Vector2{2, -2}).EulerAngles();
    if (frame.fresh) {
        yaw.Snap(wanted.y);
        pitch.Snap(wanted.x);
    } else {
        yaw.StepAngle(wanted.y, damping.x, frame.seconds);
        pitch.StepAngle(wanted.x, damping.y, frame.seconds);
    }
    state.rawOrientation = Quaternion::Euler(pitch.value, yaw.value, 0);
}

Vector3 RotationComposer::Ahead(Vector3 point, const CameraFrame& frame) {
    if (frame.fresh) velocity.Snap({});
    else if (frame.seconds > 0) velocity.Step((point - lastPoint) / frame.seconds, lookaheadSmoothing, frame.seconds);
    lastPoint = point;
    return point + velocity.value * lookaheadTime;
}
