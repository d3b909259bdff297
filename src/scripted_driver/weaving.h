// How the scripted driver gets through traffic: it tries pairs of lane changes in its head, at its speed and at lower ones.
#pragma once

#include "engine/standard.h"

// Counted from the driver's own car along the road; laterals are those of the road.
struct OtherCar {
    float ahead = 0, lateral = 0;         // m, of its middle
    float halfLength = 0, halfWidth = 0;  // m
    float speed = 0, drift = 0;           // m/s along the road and to the right
};

struct OwnMotion {
    float lateral = 0;  // m
    float drift = 0;    // m/s to the right
    float speed = 0;    // m/s
    float aim = 0;      // the lateral that it has chosen before
};

struct WeavingPlan {
    float lateral = 0;
    float speed = INFINITY;  // m/s; infinite: full throttle
};

WeavingPlan PlanWeaving(const OwnMotion& own, std::span<const float> lanes, std::span<const OtherCar> others);
