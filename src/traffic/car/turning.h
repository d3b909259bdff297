// Turning directions and bodies.
#pragma once

#include "engine/math/vector.h"

// A direction of length 1, turned by that share (up to 1) of the angle to another.
inline Vector3 TurnTowards(Vector3 from, Vector3 to, float share) {
    const Vector3 axis = Cross(from, to);
    const float sine = axis.Length();
    if (sine < 1e-6f) return Lerp(from, to, share).Normalized();
    const float angle = std::atan2(sine, Dot(from, to)) * Clamp01(share);
    return (from * std::cos(angle) + Cross(axis / sine, from) * std::sin(angle)).Normalized();
}

// rad/s that turn one rotation into the other within so many seconds, the short way round.
inline Vector3 AngularVelocityTo(Quaternion from, Quaternion to, float seconds) {
    const Quaternion difference = to * from.Inverse();
    const Vector3 axis = Vector3{difference.x, difference.y, difference.z} * Sign(difference.w);
    const float angle = 2 * std::atan2(axis.Length(), std::abs(difference.w));
    return angle * kToDegrees >= 0.001f ? axis * (angle / axis.Length() / seconds) : Vector3::Zero();
}

// A direction laid into the ground's plane; the other one where it stands upright on it.
inline Vector3 AlongGround(Vector3 direction, Vector3 normal, Vector3 otherwise) {
    const Vector3 laid = ProjectOnPlane(direction, normal);
    return (laid.LengthSquared() > 0.001f ? laid : otherwise).Normalized();
}
