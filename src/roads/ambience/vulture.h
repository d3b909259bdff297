// A bird that circles over the land.
#pragma once

#include "engine/objects/scene_object.h"

class RigidBody;

// Beats its wings and turns its head.
class BirdAnimator : public Component {
public:
    Ref<Transform> leftWing, rightWing, head;
    bool flap = false;
    int look = 0;  // ahead, left, right, down

    void Update();

private:
    float beating = 0;  // 0 to 1
};

class Vulture : public Component {
public:
    float speed = 3;             // hundreds of m/s² that push it on, against its body's damping
    float maxBankingAngle = 45;  // degrees
    float turnSpeed = 30;        // degrees a second
    float flapForce = 0;         // N·s, upwards
    float flapFrequency = 3;     // s from one flap to the next; each bird adds up to two of its own
    float flapTime = 1;          // s
    float changelookEveryX = 2;  // s

    bool enableWandering = true;
    float wanderRange = 50, wanderHeightOffset = 10;  // m around and above where it starts
    int numberOfWanderPoints = 4;
    float wanderPointProximity = 20;  // m within which it has reached one
    float orbitDistance = 1;          // at so many times that it circles
    float deadzoneRadius = 1;         // m within which it does not steer
    float chanceToMoveOn = 0.002f;    // in each frame near a point
    bool debugMode = false;

    Ref<RigidBody> rigidBody;
    Ref<BirdAnimator> anim;
    Ref<Transform> banker;  // leans into the bends; the bird itself stays level

    void GenerateWanderPoints();
    void HandleWandering();
    void Flap();

    void Start();
    void Update();

private:
    void DrawWanderPoints() const;

    List<Vector3> wanderPoints;
    int wanderIndex = 0;
    float timeSinceLastFlap = 0, timeLastLookChanged = 0;  // s
};
