// How the scripted driver gets through traffic: it plays the next seconds through in its head, move by move, and takes the
// first move of the way that gets furthest without touching anybody. A daring one gives up some way for each close pass.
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
    float pull = 2;     // m/s² at full throttle
};

enum class Pedal { Gas, Coast, Brake };

struct WeavingPlan {
    float lateral = 0;
    Pedal pedal = Pedal::Gas;
};

// What the race counts as a near miss.
struct ClosePass {
    float reach = 0;       // m from the own middle to the other's side
    float leastSpeed = 0;  // m/s
};

WeavingPlan PlanWeaving(const OwnMotion& own, std::span<const float> lanes, std::span<const OtherCar> others,
                        std::optional<ClosePass> sought = {});
