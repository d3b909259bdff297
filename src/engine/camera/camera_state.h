#pragma once

#include "engine/math/vector.h"

struct Lens {
    float fieldOfView = 60;         // degrees, from top to bottom
    float near = 0.2f, far = 1500;  // m
};

// On which way a camera travels to another: straight, or round what both look at.
enum class BlendHint { Straight, Spherical, Cylindrical };

// Where a virtual camera is and what it sees. Shakes and the like stand apart, as corrections.
struct CameraState {
    Lens lens;
    float aspect = 16 / 9.f;  // of the picture
    Vector3 rawPosition, positionCorrection;
    Quaternion rawOrientation, orientationCorrection;
    std::optional<Vector3> referenceLookAt;
    BlendHint blendHint = BlendHint::Straight;

    Vector3 Position() const { return rawPosition + positionCorrection; }
    Quaternion Orientation() const { return (rawOrientation * orientationCorrection).Normalized(); }

    // The level orientation from which a direction is seen at a point of the picture, -1 to 1 from its lower left corner.
    Quaternion AimAt(Vector3 direction, Vector2 point) const;
};

CameraState BlendStates(const CameraState& from, const CameraState& to, float weight);
