#include "engine/camera/parts/orbital_follow.h"

#include "engine/camera/damping.h"

DESCRIBE_ENUM(OrbitalFollow::Style, Sphere, ThreeRing);

DESCRIBE(CameraOrbits::Ring) {
    FIELD(radius);
    FIELD(height);
}

DESCRIBE(CameraOrbits) {
    FIELD(top);
    FIELD(center);
    FIELD(bottom);
    FIELD(splineCurvature);
}

DESCRIBE(OrbitalFollow) {
    FIELD(style);
    FIELD(targetOffset);
    FIELD(radius);
    FIELD(orbits);
    FIELD(horizontalAxis);
    FIELD(verticalAxis);
    FIELD(radialAxis);
}

CameraOrbits::Ring CameraOrbits::At(float share) const {
    const float u = share * 2 - 1;
    const auto through = [&](float low, float middle, float high) {
        const float bow = middle + (high - low) / 2 * u + ((high + low) / 2 - middle) * u * u;
        return Lerp(bow, Lerp(middle, u < 0 ? low : high, std::abs(u)), splineCurvature);
    };
    return {through(bottom.radius, center.radius, top.radius), through(bottom.height, center.height, top.height)};
}

CameraOrbits Lerp(const CameraOrbits& from, const CameraOrbits& to, float t) {
    const auto ring = [t](CameraOrbits::Ring a, CameraOrbits::Ring b) {
        return CameraOrbits::Ring{Lerp(a.radius, b.radius, t), Lerp(a.height, b.height, t)};
    };
    return {ring(from.top, to.top), ring(from.center, to.center), ring(from.bottom, to.bottom),
            Lerp(from.splineCurvature, to.splineCurvature, t)};
}

InputAxis* OrbitalFollow::FindAxis(std::string_view name) {
    if (name == "Look Orbit X") return &horizontalAxis;
    if (name == "Look Orbit Y") return &verticalAxis;
    return name == "Orbit Scale" ? &radialAxis : nullptr;
}

Vector3 OrbitalFollow::OffsetBehind() const {
    if (style == Style::Sphere) return Quaternion::Euler(verticalAxis.value, 0, 0) * Vector3{0, 0, -radius};
    const CameraOrbits::Ring ring = orbits.At(InverseLerp(verticalAxis.range.x, verticalAxis.range.y, verticalAxis.value));
    return {0, ring.height, -ring.radius};
}

void OrbitalFollow::Move(VirtualCamera& camera, CameraState& state, const CameraFrame&) {
    const Ref<Transform> target = camera.FollowTarget();
    if (!target) return;
    const Quaternion heading = Quaternion::Euler(0, YawOf(target->Forward()), 0);
    const Vector3 offset = heading * Quaternion::Euler(0, horizontalAxis.value, 0) * OffsetBehind() * radialAxis.value;
    state.rawPosition = target->Position() + heading * targetOffset + offset;
    state.rawOrientation = Quaternion::LookRotation(-offset);
}
