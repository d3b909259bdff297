/*
 * Turns pointer moves and drags into orbit angles and a zoom, both kept within limits. Input moves
 * the raw angles, and the smoothed ones trail behind them for the view to use. StepOrbit compares
 * the raw angles with those of its last call, to notice input and to drop the orbit after a pause.
 */
#include "vehicle/damage_fx/cameras/camera_orbit.h"

#include "engine/members/describe.h"
#include "engine/time/clock.h"

DESCRIBE(CameraOrbit) {
    FIELD(useOrbitInTPSCameraMode);
    FIELD(useOrbitInHoodCameraMode);
    FIELD(useOrbitOnlyHolding);
    FIELD(minOrbitY);
    FIELD(maxOrbitY);
    FIELD(orbitXSpeed);
    FIELD(orbitYSpeed);
    FIELD(orbitSmooth);
    FIELD(orbitReset);
    FIELD(zoomScrollMultiplier);
    FIELD(minimumScroll);
    FIELD(maximumScroll);
}

namespace {
constexpr float kOrbitStays = 2;       // s after the last input
constexpr float kOrbitResetFrom = 10;  // km/h
constexpr float kScrollPerNotch = 120;
}  // namespace

Vector3 CameraOrbit::Orbited(Vector3 angles) const {
    if (!IsOrbiting()) return angles;
    // The pitch replaces that of the view, while the yaw is added to it.
    return {orbitY != 0 ? orbitY_Smoothed : angles.x, angles.y + (orbitX != 0 ? orbitX_Smoothed : 0), 0};
}

void CameraOrbit::Turn(Vector2 by) {
    orbitX += by.x;
    orbitY = Clamp(orbitY - by.y, minOrbitY, maxOrbitY);
    orbitX_Smoothed = Lerp(orbitX_Smoothed, orbitX, Time::Delta() * orbitSmooth);
    orbitY_Smoothed = Lerp(orbitY_Smoothed, orbitY, Time::Delta() * orbitSmooth);
}

void CameraOrbit::TakePointer(Vector2 moved, float wheelNotches) {
    // Also turns by nothing when only drags count, which keeps the smoothed angles moving towards
    // their goal.
    Turn(useOrbitOnlyHolding ? Vector2() : moved);
    // At 60 frames a second and a multiplier of 5, one notch gives 120 * 5 / 60 * 0.01 = 0.1 m.
    zoomScroll += wheelNotches * kScrollPerNotch * zoomScrollMultiplier * Time::Delta() * 0.01f;
    zoomScroll = Clamp(zoomScroll, -maximumScroll, -minimumScroll);
}

void CameraOrbit::TakeDrag(Vector2 pixels) {
    if (!useOrbitOnlyHolding) return;
    Turn({pixels.x * orbitXSpeed / 1000, pixels.y * orbitYSpeed / 1000});
    orbitResetTimer = kOrbitStays;
}

void CameraOrbit::StepOrbit(float speed, float lag) {
    // The view may still trail the car when an orbit begins. Without this offset it would jump to
    // straight behind first.
    if (oldOrbitX == 0 && orbitX != 0) {
        orbitX += lag;
        orbitX_Smoothed += lag;
    }
    const bool moved = orbitX != oldOrbitX || orbitY != oldOrbitY;
    oldOrbitX = orbitX;
    oldOrbitY = orbitY;
    orbitResetTimer = moved ? kOrbitStays : Clamp(orbitResetTimer - Time::Delta(), 0, kOrbitStays);
    if (orbitReset && speed >= kOrbitResetFrom && orbitResetTimer == 0) orbitX = orbitY = 0;
}

void CameraOrbit::ResetOrbit(Vector3 angles) {
    orbitX = orbitX_Smoothed = angles.y;
    orbitY = orbitY_Smoothed = angles.x;
    orbitHolding = false;
    zoomScroll = 0;
}
