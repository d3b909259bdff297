#pragma once

#include "engine/objects/scene_object.h"

// How a camera with an OrbitalFollow and a RotationComposer stands and looks.
struct OrbitPose {
    float horizontal = 0, vertical = 0;  // degrees round the car, and above it
    float radial = 1;                    // factor on the orbit
    float fieldOfView = 45;              // degrees
    Vector3 aimOffset;                   // m from the car
    Vector2 screenPosition;              // of that point, -0.5 to 0.5 from the middle

    static OrbitPose Of(const SceneObject& camera);
    void ApplyTo(const SceneObject& camera) const;
};

OrbitPose Lerp(const OrbitPose& from, const OrbitPose& to, float t);  // round the car the short way
