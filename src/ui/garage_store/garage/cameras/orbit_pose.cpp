/*
 * Reads a camera's orbit, lens and aim into one value, writes such a value back, and mixes two of
 * them. A move can so be made by taking the present pose, mixing it with a target and applying the
 * result in each frame.
 */
#include "ui/garage_store/garage/cameras/orbit_pose.h"

#include "engine/camera/parts/orbital_follow.h"
#include "engine/camera/parts/rotation_composer.h"

DESCRIBE(OrbitPose) {
    FIELD(horizontal);
    FIELD(vertical);
    FIELD(radial);
    FIELD(fieldOfView);
    FIELD(aimOffset);
    FIELD(screenPosition);
}

OrbitPose OrbitPose::Of(const SceneObject& camera) {
    const OrbitalFollow& orbit = *camera.Get<OrbitalFollow>();
    const RotationComposer& aim = *camera.Get<RotationComposer>();
    // The values go in by position, so their order must stay that of the struct's fields.
    return {orbit.horizontalAxis.value, orbit.verticalAxis.value,
            orbit.radialAxis.value,     camera.Get<VirtualCamera>()->lens.fieldOfView,
            aim.targetOffset,           aim.screenPosition};
}

void OrbitPose::ApplyTo(const SceneObject& camera) const {
    OrbitalFollow& orbit = *camera.Get<OrbitalFollow>();
    RotationComposer& aim = *camera.Get<RotationComposer>();
    orbit.horizontalAxis.value = horizontal;
    orbit.verticalAxis.value = vertical;
    orbit.radialAxis.Set(radial);
    camera.Get<VirtualCamera>()->lens.fieldOfView = fieldOfView;
    aim.targetOffset = aimOffset;
    aim.screenPosition = screenPosition;
}

OrbitPose Lerp(const OrbitPose& from, const OrbitPose& to, float t) {
    // The end is returned as it is, free of rounding, and a share above 1 does not overshoot.
    if (t >= 1) return to;
    // From 170 to -170 degrees, halfway is 180 and not 0.
    return {LerpAngle(from.horizontal, to.horizontal, t),
            Lerp(from.vertical, to.vertical, t),
            Lerp(from.radial, to.radial, t),
            Lerp(from.fieldOfView, to.fieldOfView, t),
            Lerp(from.aimOffset, to.aimOffset, t),
            Lerp(from.screenPosition, to.screenPosition, t)};
}
