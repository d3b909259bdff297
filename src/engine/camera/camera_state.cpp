/*
 * Mixes two camera states into one, and finds the orientation that puts a direction at a chosen
 * point of the picture. A mix goes straight unless both states have a subject and neither hint is
 * Straight; then position and orientation are worked out again around the blended subject, on the
 * path that the second state's hint picks.
 */
#include "engine/camera/camera_state.h"

#include "engine/camera/damping.h"
#include "engine/members/describe.h"

DESCRIBE_ENUM(BlendHint, Straight, Spherical, Cylindrical);

DESCRIBE(Lens) {
    FIELD(fieldOfView);
    FIELD(near);
    FIELD(far);
}

namespace {

// Between two offsets from a pivot, the short way round the vertical.
Vector3 SwingBetween(Vector3 from, Vector3 to, float weight, BlendHint hint) {
    // Offsets (0, 0, -10) and (10, 0, 0) have yaws 180 and 90, so half way the camera stands at
    // 135, still 10 m off; a straight line would pass at 7.1 m.
    const float yaw = LerpAngle(YawOf(from), YawOf(to), weight);
    if (hint == BlendHint::Spherical)
        return Quaternion::Euler(Lerp(PitchOf(from), PitchOf(to), weight), yaw, 0) *
               Vector3{0, 0, Lerp(from.Length(), to.Length(), weight)};
    return Quaternion::Euler(0, yaw, 0) *
           Vector3{0, Lerp(from.y, to.y, weight), Lerp(from.Flat().Length(), to.Flat().Length(), weight)};
}

// How a camera is turned away from looking straight at its subject.
Quaternion Framing(const CameraState& state) {
    return Quaternion::LookRotation(*state.referenceLookAt - state.rawPosition).Inverse() * state.rawOrientation;
}

}  // namespace

Quaternion CameraState::AimAt(Vector3 direction, Vector2 point) const {
    const float reach = std::tan(lens.fieldOfView / 2 * kToRadians);
    const float right = point.x * reach * aspect, up = point.y * reach;
    const float elevation = -PitchOf(direction) * kToRadians;
    // The ray through the point is (right, up, 1). Pitched down by p, its height is up * cos(p) -
    // sin(p), which must equal its length times sin(elevation). At the centre, a direction 30
    // degrees down gives a rise of -0.5 and a pitch of 120 - 90 = 30.
    const float rise = std::sqrt(up * up + right * right + 1) * std::sin(elevation) / std::sqrt(up * up + 1);
    // The clamp keeps acos defined when the direction is too steep for that point.
    const float pitch = std::acos(Clamp(rise, -1, 1)) - std::atan2(1.f, up);
    const float aside = std::atan2(right, std::cos(pitch) + up * std::sin(pitch));
    return Quaternion::Euler(pitch * kToDegrees, YawOf(direction) - aside * kToDegrees, 0);
}

CameraState BlendStates(const CameraState& from, const CameraState& to, float weight) {
    if (weight <= 0) return from;
    if (weight >= 1) return to;
    CameraState state = to;
    state.lens = {Lerp(from.lens.fieldOfView, to.lens.fieldOfView, weight), std::min(from.lens.near, to.lens.near),
                  Lerp(from.lens.far, to.lens.far, weight)};
    state.rawPosition = Lerp(from.rawPosition, to.rawPosition, weight);
    state.rawOrientation = Slerp(from.rawOrientation, to.rawOrientation, weight);
    state.positionCorrection = Lerp(from.positionCorrection, to.positionCorrection, weight);
    state.orientationCorrection = Slerp(from.orientationCorrection, to.orientationCorrection, weight);
    if (!from.referenceLookAt || !to.referenceLookAt) return state;

    const Vector3 subject = Lerp(*from.referenceLookAt, *to.referenceLookAt, weight);
    state.referenceLookAt = subject;
    if (from.blendHint == BlendHint::Straight || to.blendHint == BlendHint::Straight) return state;
    state.rawPosition = subject + SwingBetween(from.rawPosition - *from.referenceLookAt, to.rawPosition - *to.referenceLookAt,
                                               weight, to.blendHint);
    // Blending how each camera is turned from its subject, not the orientations themselves, keeps
    // the subject from drifting across the picture during the swing.
    state.rawOrientation = Quaternion::LookRotation(subject - state.rawPosition) * Slerp(Framing(from), Framing(to), weight);
    return state;
}
