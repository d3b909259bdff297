#pragma once

#include "engine/standard.h"

// What a driver is capable of: to begin with, more than most people.
struct DrivingSkill {
    float sight = INFINITY;          // m ahead that he sees other cars
    float thinksEach = 0.15f;        // s
    float reaction = 0;              // s until his hands follow a thought
    float mostDrift = 5;             // m/s at which he changes lanes
    float wander = 0;                // m by which he strays from his line
    float lapseEach = 0, lapse = 0;  // s: so often he looks away for so long; 0: never
    bool onlyHoldsGas = false;
};
constexpr DrivingSkill kMediocreDriver{150, 0.25f, 0.25f, 3.5f, 0.4f, 18, 0.8f};

// Drives the player's car in every race, through the pad, for plays, tests and measurements.
class ScriptedDriver {
public:
    static constexpr int kOrder = -800;  // within the frame's input
    enum class Temper {
        AsTheRaceAsks,  // he seeks near misses where they win the race
        Careful,        // he never does
    };
    static void TakeWheel(bool on, Temper temper = Temper::AsTheRaceAsks, const DrivingSkill& skill = {});
};
