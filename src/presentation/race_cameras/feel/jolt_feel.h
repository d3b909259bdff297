#pragma once

#include "engine/math/curve.h"

// The camera hangs on two springs along the road: one gives way to acceleration, the other is kicked by gear changes and crashes.
// A crash also shakes it.
struct JoltFeel {
    float springFrequency = 1;  // Hz
    float springDampingRatio = 0.5f;

    float gForceOffsetPerAcceleration = 0.005f;  // m back for each km/h per second
    float gForceInputSmoothTime = 0.125f;
    float gForceMaxDistance = 0.5f;  // m

    float upshiftKickDistance = 0.22f, downshiftKickDistance = 0;  // m forwards at the first swing
    float gearKickMinSpeed = 20;                                   // km/h
    float kickMaxDistance = 1.2f;                                  // m

    Curve collisionKickBySpeedLoss = Curve({{5, 0}, {15, 0.4f}, {40, 1}});  // by km/h
    Curve collisionShakeBySpeedLoss = Curve({{5, 0}, {15, 1.5f}, {40, 5}});
    float collisionMinRelativeSpeed = 5;  // km/h
    float collisionCooldown = 0.3f;       // s
    float collisionShakeRiseTime = 0.04f, collisionShakeDecayTime = 0.5f;
    float collisionShakeFrequency = 3;

    // Now
    float gForceOffset = 0, kickOffset = 0, impactShakeAmplitude = 0, impactShakeTime = 0;
    float gForceAcceleration = 0, gForceVelocity = 0, kickVelocity = 0, pendingKickPeak = 0;
    float impactShakeTarget = 0, impactShakeVelocity = 0;
    double nextImpactTime = 0;
    std::optional<int> lastGear;

    void OnGearChanged(int gear, float speedKmh);
    void OnImpact(float speedLossKmh, float relativeSpeedKmh, double now);
    void Step(float acceleration, float seconds);

private:
    void StepSpring(float& offset, float& velocity, float target, float limit, float seconds) const;
    void StepImpactShake(float seconds);
};
