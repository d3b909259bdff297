// How the autopilot works wheel and pedals, as functions of plain numbers. Speeds in km/h.
#pragma once

#include "engine/math/vector.h"

// Beside the lane, to the right, within a window of the way; it comes and goes over 80 m.
struct LateralOffset {
    static constexpr float OffsetRampMeters = 80;
    float meters = 0, from = 0, to = 0;
    float At(float distance) const;
};

struct DrivePedals {
    float throttle = 0, brake = 0;
};

// Half of it leads to a point ahead, half back to the lane: both points as the car sees them. -1 left to 1 right.
float SteeringTowards(Vector3 aim, Vector3 lane, float kmh, float maxSteer);

// The most that a bend of so many degrees within 30 m lets the car drive; unlimited on a straight.
float BendSpeed(float degrees);

// Behind a car that is `gap` metres ahead.
float FollowSpeed(float target, float kmh, float leadKmh, float gap);

DrivePedals PedalsFor(float target, float kmh, bool blocked);
