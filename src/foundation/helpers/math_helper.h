#pragma once

#include "engine/math/numbers.h"

class MathHelper {
public:
    // Not held within the output's limits, unlike RemapWithLerp.
    static constexpr float Remap(float value, float minInput, float maxInput, float minOutput, float maxOutput) {
        return (value - minInput) * (maxOutput - minOutput) / (maxInput - minInput) + minOutput;
    }
    static constexpr float RemapWithLerp(float aLow, float aHigh, float bLow, float bHigh, float value) {
        return ::Remap(value, aLow, aHigh, bLow, bHigh);
    }

    static float LinearToDecibel(float linear) { return linear == 0 ? -144 : 20 * std::log10(linear); }
    static float DecibelToLinear(float decibel) { return std::pow(10.f, decibel / 20); }

    static constexpr int GetIntRoundedTo100(int value) { return GetIntRoundedToX(value, 100); }
    // To the nearest multiple; exactly half goes down. Negative values go towards zero.
    static constexpr int GetIntRoundedToX(int value, int step) {
        if (step == 0) return 0;
        int whole = value / step, rest = value % step;
        return (rest > step - rest ? whole + 1 : whole) * step;
    }
};
