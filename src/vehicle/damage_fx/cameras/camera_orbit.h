#pragma once

#include "engine/math/vector.h"

// How far the player has turned the simulation camera around its car, and how near he has drawn it. Degrees.
struct CameraOrbit {
    bool useOrbitInTPSCameraMode = true;
    bool useOrbitInHoodCameraMode = true;
    bool useOrbitOnlyHolding = true;  // only a drag turns it, and not every move of the pointer
    float minOrbitY = -15, maxOrbitY = 70;
    float orbitXSpeed = 100, orbitYSpeed = 100;  // per 1000 pixels of a drag
    float orbitSmooth = 25;                      // 1/s
    bool orbitReset = true;                      // a car that drives gets the view from behind back

    float zoomScrollMultiplier = 5;
    float minimumScroll = 0, maximumScroll = 5;  // m nearer

    bool orbitHolding = false;
    float orbitX = 0, orbitY = 0;  // to the right; from above. Exactly 0: not turned
    float orbitX_Smoothed = 0, orbitY_Smoothed = 0;
    float oldOrbitX = 0, oldOrbitY = 0;
    float orbitResetTimer = 0;  // s
    float zoomScroll = 0;       // m, 0 or less

    bool IsOrbiting() const { return orbitX != 0 || orbitY != 0; }
    Vector3 Orbited(Vector3 angles) const;  // of a view from behind

protected:
    void TakePointer(Vector2 moved, float wheelNotches);
    void TakeDrag(Vector2 pixels);
    // `lag` is how far the view is turned from straight behind: an orbit that begins does so from there.
    void StepOrbit(float speed, float lag);
    void ResetOrbit(Vector3 angles);

private:
    void Turn(Vector2 by);
};
