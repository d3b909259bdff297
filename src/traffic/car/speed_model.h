#pragma once

#include "engine/standard.h"

// What a traffic car's sensor has seen in its way.
struct TrafficObstacle {
    float distance = 0;      // m, smoothed
    float estimatedGap = 0;  // m, the last measurement carried on to now
    float speed = 0;         // m/s, smoothed
    float rawSpeed = 0;
};

// How fast a traffic car goes: it cruises, follows its leader, and never closes the last gap.
// Metres, seconds and their ratios throughout; rates are per second.
class TrafficSpeedModel {
public:
    float maxSpeed = 20;  // where the lane has no speed of its own
    float acceleration = 8;
    float brakePower = 11;  // while it follows nobody

    // By the distance to the leader
    float followStartDistance = 30;        // it begins to slow down
    float followComfortDistance = 18;      // it has the leader's speed
    float followTargetDistance = 10;       // it falls back
    float followEmergencyDistance = 4.5f;  // it falls back fast
    float followSpeedBuffer = 1.5f;        // by how much it falls back
    float followTargetSpeedSmooth = 3;

    float followBrakePower = 3.5f, emergencyBrakePower = 9;  // the least and the most behind a leader
    float brakeSafetyMargin = 1.25f;                         // factor on what is needed
    float brakeJerk = 10, emergencyBrakeJerk = 40, brakeReleaseRate = 15;
    float accelerationJerk = 5, accelerationReleaseRate = 20;

    float absoluteMinimumGap = 2.5f;
    float gapLimitBrakeSmooth = 10;
    float gapRecoverTime = 0.6f;  // in which a gap that became too small opens again
    float gapContactMargin = 0.5f;

    // Cars that block each other creep on after a while.
    float stuckSpeedThreshold = 0.6f;
    float stuckTimeToUnstick = 2.5f;
    float unstickCreepSpeed = 3, unstickAcceleration = 6;
    float unstickMaxIntrusion = 1;  // into the minimum gap

    void Start(float startSpeed, float cruise);  // 0: standing
    void SetCurrentSpeed(float next) { currentSpeed = next; }
    void UpdateSpeed(float cruise, const std::optional<TrafficObstacle>& obstacle, float seconds);
    // The way that it may go in this step. It leaves the current speed as it is.
    float LimitTravel(const std::optional<TrafficObstacle>& obstacle, float seconds);
    void FadeBrakeLight(float seconds) { brakeLightTimer = std::max(brakeLightTimer - seconds, 0.f); }

    float CurrentSpeed() const { return currentSpeed; }
    float EffectiveSpeed() const { return std::min(currentSpeed, lastGapLimitedSpeed); }
    float TargetSpeed() const { return lastTargetSpeed; }
    float BrakeDeceleration() const { return currentSpeed > smoothedTargetSpeed ? appliedBrakePower : 0; }
    bool ShowsBrakeLight() const { return brakeLightTimer > 0; }

private:
    struct Wish {
        float speed = 0, acceleration = 0, brake = 0;
        float emergency = 0;  // 0 to 1
    };
    Wish Follow(float cruise, const TrafficObstacle& leader) const;
    void Brake(const Wish& wish, float seconds);
    void Accelerate(const Wish& wish, float seconds);
    bool IsUnsticking() const { return stuckTimer >= stuckTimeToUnstick; }

    float currentSpeed = 0;
    float lastTargetSpeed = 0, smoothedTargetSpeed = 0;
    float appliedBrakePower = 0, appliedAcceleration = 0;
    float lastGapLimitedSpeed = 0;
    float stuckTimer = 0, brakeLightTimer = 0;
};
