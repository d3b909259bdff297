// Follows a car from behind: turns after it, looks where it is going, falls back and widens with speed. What it shows does
// not depend on the frame rate.
#pragma once

#include "engine/objects/scene_object.h"

class FollowCamera : public Component {
public:
    Ref<Transform> target;

    float distance = 5.6f, height = 2.15f;   // m behind and above the target, at rest
    float lookHeight = 1.15f;                // m above the target: what it looks at
    float lookAhead = 6;                     // m in front of the target, at full speed
    float turnTime = 0.22f;                  // s that it needs to turn after the target
    float slopeTime = 0.45f;                 // the same for hills
    float bumpTime = 0.07f;                  // s over which the target's shaking is smoothed away
    float driftShare = 0.5f;                 // of the angle between where the target points and where it slides

    float fullSpeed = 70;                    // m/s at which these are reached
    float fallBack = 1.1f;                   // m
    float fieldOfView = 58, fastFieldOfView = 76;   // degrees

    void Snap();                             // in its place at once; also when the target has jumped
    float Speed() const { return speed; }    // of the target, m/s, smoothed

    void OnEnable() { Snap(); }
    void LateUpdate();

private:
    struct Aim {
        Vector3 position;
        float yaw = 0, slope = 0;            // degrees
    };
    Aim FindAim(Vector3 velocity) const;
    void Place();

    bool placed = false;
    Aim last;                                // of the target, in the frame before
    Vector3 velocity;                        // of the target, smoothed
    float speed = 0, slowSpeed = 0;          // the second one lags, which shows how it accelerates
    float yaw = 0, slope = 0, altitude = 0;  // of the camera
};
