#pragma once

#include "engine/math/vector.h"

class Transform;

// Blows throw the simulation camera's pivot out of its place, and a spring brings it back.
struct CollisionSpring {
    // Factors of one view.
    struct Scales {
        float damping = 1, stiffness = 1, rotation = 1, translation = 1;
    };

    bool enableCollisionEffects = true;
    float collisionSpringStiffness = 60;  // 1/s²
    float collisionSpringDamping = 15;    // 1/s
    float collisionTranslationMultiplier = 1;
    float collisionRotationMultiplier = 1;
    float collisionRumbleIntensity = 1;
    float collisionFOVKickStrength = 1;

    Vector3 pivotBaseLocalPosition;                   // where the pivot rests
    Vector3 collisionPos, collisionPosVelocity;       // m
    Vector3 collisionRotEuler, collisionRotVelocity;  // degrees
    Quaternion collisionRot;
    float collisionRumbleDecay = 0;   // 0 to 1
    float collisionFOVKickDecay = 0;  // 0 to 1
    float collisionCooldown = 0;      // s until the next blow counts

    void TriggerCollisionShake(float intensity);  // a kick from behind, as of a backfire

protected:
    void TakeBlow(Vector3 impulse);  // N·s, in the camera's axes
    void MovePivot(Transform& pivot, const Scales& scales);
    float FieldOfViewKick() const;  // degrees
    void ResetSpring();

private:
    void Relax(Transform& pivot);
    void Swing(const Scales& scales, float seconds);
};
