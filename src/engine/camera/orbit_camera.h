// Goes round a thing and looks at it. A finger or the mouse turns it, and so does a pad's right stick; the wheel and the
// triggers come closer. Left alone, it goes on by itself.
#pragma once

#include "engine/objects/scene_object.h"

class OrbitCamera : public Component {
public:
    Ref<Transform> target;
    Vector3 focus{0, 0.7f, 0};               // what it looks at, in m from the target

    float yaw = 35, pitch = 12;              // degrees; at 0 it stands behind the target, looking level
    float lowestPitch = 2, highestPitch = 75;
    float distance = 6, nearest = 3.5f, farthest = 12;   // m

    float dragTurn = 180;                    // degrees for a drag over the picture's height
    float stickTurn = 110;                   // degrees per second
    float smoothTime = 0.12f;                // s
    float idleTurn = 6, idleAfter = 3;       // degrees per second, after so many seconds without a touch

    void SetDistance(float metres);          // kept between the nearest and the farthest

    void OnEnable();
    void LateUpdate();

private:
    void Turn(Vector2 degrees);
    void Listen();

    float seenYaw = 0, seenPitch = 0, seenDistance = 0;  // smoothed
    float idle = 0;
    bool dragging = false, wasDown = false;
};
