#pragma once

#include "engine/core/object.h"

class Torvex_CarController;

class Torvex_StartSpeedSync {
public:
    // For a car that was given its speed at once: its wheels turn, and its gear is, as if it had driven there.
    static void MatchWheelsAndGear(const Ref<Torvex_CarController>& car, float speedKmh);
};
