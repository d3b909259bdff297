#pragma once

#include "engine/animation/pose.h"

struct SteeringHandSettings;

// The steering wheel as it is seen: it has weight, and turns only as far as the hands let it. Degrees, positive to the right.
struct ShownWheel {
    struct Range {
        float low = -INFINITY, high = INFINITY;
    };
    float target = 0;  // that the steering asks for
    float angle = 0;
    float velocity = 0;        // a second
    bool atHoldLimit = false;  // it lags, and stands at the end of its range

    void Turn(float deltaTime, const SteeringHandSettings& settings, Range allowed);
};

// The shape of a steering wheel, in its own space.
struct WheelShape {
    Vector3 axis, planeU, planeV;  // of length 1: what it turns about, and where the angles 0 and 90 lie
    Vector3 rimCenter;
    float rimTubeRadius = 0;  // m, to the middle of the rim's tube
    Vector3 towardDriver;     // along the axis

    Quaternion Turned(float degrees) const { return Quaternion::AngleAxis(degrees, axis); }
    float AngleOf(Vector3 point) const { return std::atan2(Dot(point, planeV), Dot(point, planeU)) * kToDegrees; }

    // By its meshes; without them, by the grips.
    static WheelShape Of(const Transform& wheel, Vector3 rotationAxis, Vector3 leftGrip, Vector3 rightGrip, float tubeRadius);
};
