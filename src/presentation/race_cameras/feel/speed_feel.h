#pragma once

#include "engine/math/curve.h"
#include "engine/math/vector.h"

// The part of the way that a value with this smoothing time goes in a frame.
inline float SmoothingShare(float seconds, float smoothTime) { return smoothTime > 0 ? 1 - std::exp(-seconds / smoothTime) : 1; }

// What speed does to a camera: it sees wider, sinks and trembles. Curves are by km/h.
struct SpeedFeel {
    Curve fovBySpeed = Curve::Linear({{0, 0}, {200, 20}});  // degrees more
    float fovSmoothTime = 0.25f;
    float accelerationFovGain = 0.5f;            // degrees for each km/h per second ...
    Vector2 accelerationInputRange = {-15, 15};  // ... within these
    Curve accelerationFovWeightBySpeed = Curve({{0, 0}, {50, 1}, {100, 1}, {200, 0}});
    float accelerationFovMinSpeed = 5;
    float accelerationFovSmoothTime = 0.5f;
    float fovCompensationStrength = 0;  // 1: it comes so much closer that the car keeps its size

    Curve heightBySpeed = Curve::Linear({{0, 0}, {150, -0.2f}});  // m
    float speedHeightSmoothTime = 0.3f;

    Curve shakeAmplitudeBySpeed = Curve::Linear({{0, 0}, {200, 1.25f}});
    Curve shakeFrequencyBySpeed = Curve::Linear({{0, 0}, {200, 3}});
    float shakeSmoothTime = 0.2f;

    // Now
    float fovAddition = 0, speedHeight = 0, shakeTime = 0, shakeAmplitude = 0;
    float smoothedAcceleration = 0, speedHeightVelocity = 0, shakeAmplitudeVelocity = 0;

    void Step(float speedKmh, float acceleration, float shakeMultiplier, float seconds);
};

// Downhill the camera rises, so that the road ahead does not hide behind the car.
struct SlopeFeel {
    static constexpr float SlopeMinSpeedKmh = 10;  // slower, the way that it goes tells nothing

    Curve slopeHeightByPitch = Curve({{-5, 0}, {0, 0}, {1, 0.75f}});  // m by degrees, positive with the nose down
    float slopePitchSmoothTime = 0.5f, slopeHeightSmoothTime = 0.5f;
    float slopeMaxHeightSpeed = 5;  // m/s

    // Now
    float slopeHeight = 0;
    float slopePitch = 0, smoothedPitch = 0, pitchVelocity = 0, slopeHeightVelocity = 0;

    void Begin(Vector3 forward);
    void Step(Vector3 forward, Vector3 velocity, float seconds);
};

// The camera looks into a bend, and leans a little.
struct CornerFeel {
    static constexpr float MaxYawRate = 180;  // degrees per second

    float cornerLookGain = 0.12f, cornerLookMaxAngle = 15;  // degrees for each degree per second; at most
    float cornerLeanGain = 0.05f, cornerLeanMaxAngle = 2;
    Curve cornerWeightBySpeed = Curve::Linear({{30, 0}, {90, 1}});
    float cornerYawRateSmoothTime = 0.5f;

    // Now
    float cornerLook = 0, cornerLean = 0;
    float smoothedYawRate = 0, yawRateVelocity = 0;
    std::optional<float> lastCarYaw;

    void Step(float carYaw, float speedKmh, float seconds);
};
