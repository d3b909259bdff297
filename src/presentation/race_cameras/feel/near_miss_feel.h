#pragma once

#include "engine/math/curve.h"
#include "engine/objects/transform.h"

// As a car whips past, the camera is pulled towards it for a moment.
struct NearMissFeel {
    // At full strength
    float nearMissShake = 0.35f;
    float nearMissSideOffset = 0.12f;  // m
    float nearMissSideYaw = 1.5f;      // degrees
    float nearMissFovPunch = 0;        // degrees

    Curve nearMissStrengthBySideDistance = Curve::Linear({{0.45f, 1}, {2.25f, 0.3f}});  // by m
    Curve nearMissStrengthBySpeed = Curve::Linear({{60, 0.4f}, {150, 1}});              // by km/h
    float nearMissAttackTime = 0.08f, nearMissDecayTime = 0.3f, nearMissSmoothTime = 0.1f;
    float nearMissAlongsideDistance = 0;  // m ahead from which the other car counts as alongside
    float nearMissMaxDelay = 0.6f;        // s that it waits for that

    // Now
    float nearMissSigned = 0;  // -1 to 1, positive to the right
    float nearMissEnvelope = 0, nearMissShakeTime = 0;

    void OnNearMiss(const Ref<Transform>& other, Vector3 offset, float speedKmh, const Ref<Transform>& player);
    void Step(const Ref<Transform>& player, float seconds);

private:
    struct Miss {
        float strength = 0, side = 1;
        float elapsed = 0;     // s
        float attackFrom = 0;  // part of the strength that was left of the one before
    };
    bool IsStillAhead(const Ref<Transform>& other, const Ref<Transform>& player) const;
    void Begin(float strength, float side);
    void StepEnvelope(float seconds);

    std::optional<Miss> pending, playing;
    Ref<Transform> pendingCar;
    float signedVelocity = 0;
};
