#pragma once

#include "engine/core/object.h"

// The steering assist that every car gets. Speeds in km/h, angles in degrees, times in seconds.
class CarSteeringTuning : public Object {
public:
    // The wheels turn less and slower as the car gets faster.
    float lowSpeedSteerAngle = 40, highSpeedSteerAngle = 35;
    float steerReductionStartsAtKmh = 110, steerReductionEndsAtKmh = 260;
    float lowSpeedSteerSpeed = 5, highSpeedSteerSpeed = 2.5f;
    float inputDeadZone = 0.02f, activeSteerInputThreshold = 0.05f;

    // How hard the body is turned along
    float lowSpeedYawPower = 5, highSpeedYawPower = 6.5f;
    float yawPowerReductionStartsAtKmh = 80, yawPowerReductionEndsAtKmh = 280;
    float activeInputYawMultiplier = 1.12f, directionChangeYawMultiplier = 1;
    float highSpeedClampStartsAtKmh = 140, highSpeedClampEndsAtKmh = 280, highSpeedYawClampMultiplier = 0.89f;

    // More of it for a moment when the player begins to steer
    float burstStartSpeedKmh = 55, burstFullSpeedKmh = 120;
    float burstDuration = 0.12f, burstYawMultiplier = 1.2f, directionChangeBurstMultiplier = 1.1f;

    // What calms the car
    float noInputYawDamping = 4.6f, inputYawDamping = 1.9f, inputYawDampingReduction = 0.7f;
    float lateralVelocityDamping = 3.675f;
    float highSpeedStabilityMultiplier = 1.06f, stabilitySpeedFactorStartKmh = 70, stabilitySpeedFactorEndKmh = 220;

    // When the body is turned at all
    float bodySteerStartSpeedKmh = 10, bodySteerFullSpeedKmh = 22;
    bool disableBodySteerAtVeryLowSpeed = true;
    float veryLowSpeedCutoffKmh = 7;
    bool requireGrounded = true;
};
