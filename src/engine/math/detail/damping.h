// What damped movement has in common for numbers and vectors.
#pragma once

#include "engine/standard.h"

// The next value on the way to `current - change`: the target, or as near to it as the highest speed allows.
template <class Value>
Value Damped(Value current, Value change, Value& velocity, float smoothTime, float seconds) {
    const float omega = 2 / smoothTime, x = omega * seconds;
    // A rational stand-in for exp(-x), exact enough at the steps of a game.
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const Value carried = (velocity + change * omega) * seconds;
    velocity = (velocity - carried * omega) * decay;
    return current - change + (change + carried) * decay;
}
