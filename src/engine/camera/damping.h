#pragma once

#include "engine/math/vector.h"

// How a value that always moves towards a wanted one stands after a frame in which the wanted one went evenly from one
// value to another. This is exact, so a long frame gives what several short ones do.
template <class T>
T Follow(T value, T wantedBefore, T wantedNow, float time, float seconds) {
    if (time <= 0 || seconds <= 0) return seconds <= 0 && time > 0 ? value : wantedNow;
    T lag = (wantedNow - wantedBefore) * (time / seconds);
    return wantedNow - lag + (value - wantedBefore + lag) * std::exp(-seconds / time);
}

// A value that lags behind a wanted one, by `time` seconds while that moves evenly.
template <class T>
struct Lagging {
    T value{}, wanted{};

    void Snap(T to) { value = wanted = to; }
    void Step(T to, float time, float seconds) { value = Follow(value, std::exchange(wanted, to), to, time, seconds); }
    void StepAngle(float degrees, float time, float seconds) { Step(wanted + DeltaAngle(wanted, degrees), time, seconds); }
};

// Degrees: to the right of the z axis, and below the horizon.
inline float YawOf(Vector3 direction) { return std::atan2(direction.x, direction.z) * kToDegrees; }
inline float PitchOf(Vector3 direction) { return -std::atan2(direction.y, direction.Flat().Length()) * kToDegrees; }
