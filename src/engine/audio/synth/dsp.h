// Small things that work on one sample after the other. None allocates.
#pragma once

#include "engine/math/numbers.h"

namespace dsp {

inline constexpr float kTrace = 1e-18f;  // keeps what dies away from the slowest numbers of the processor

// The share of its way that a lag goes in one step.
inline float LagShare(float seconds, float stepsPerSecond) { return 1 - std::exp(-1 / (seconds * stepsPerSecond)); }
inline float CutoffShare(float hertz, float stepsPerSecond) { return LagShare(1 / (2 * kPi * hertz), stepsPerSecond); }

struct Lag {
    float value = 0;

    float Low(float in, float share) { return value += (in - value) * share + kTrace; }
    float High(float in, float share) { return in - Low(in, share); }
};

// A filter of second order that may be tuned while it sounds.
class Resonator {
public:
    struct Bands {
        float low, band, high;  // the band is as loud as the input at its middle
    };

    void Tune(float hertz, float q, float rate) {
        const float g = std::tan(kPi * Clamp(hertz / rate, 0.0002f, 0.45f));
        damping = 1 / std::max(q, 0.1f);
        a = 1 / (1 + g * (g + damping));
        b = g * a;
        c = g * b;
    }
    Bands Pass(float in) {
        const float away = in - level, band = a * speed + b * away, low = level + b * speed + c * away;
        speed = 2 * band - speed + kTrace;
        level = 2 * low - level;
        return {low, band * damping, in - damping * band - low};
    }

private:
    float a = 0, b = 0, c = 0, damping = 1;
    float speed = 0, level = 0;
};

// A tube with an open end, at which the sound turns over and runs back, duller each time.
class Pipe {
public:
    static constexpr float kLongest = 4;  // m

    void Cut(float metres, float reflected, float cutoff, float rate) {
        constexpr float kSpeedInHotGas = 400;  // m/s
        length = static_cast<size_t>(Clamp(2 * metres / kSpeedInHotGas * rate, 1, kRoom));
        echo = reflected;
        dulling = CutoffShare(cutoff, rate);
    }
    float Pass(float in) {
        const float out = in - echo * wall.Low(air[at], dulling);
        air[at] = out;
        at = at + 1 < length ? at + 1 : 0;
        return out;
    }

private:
    static constexpr size_t kRoom = 2048;
    std::array<float, kRoom> air{};
    size_t length = 1, at = 0;
    float echo = 0, dulling = 1;
    Lag wall;
};

// Brings a sound to a mean square of 1, slowly enough to leave its beats alone.
class Leveller {
public:
    float Pass(float in, float share) {
        known += (1 - known) * share;  // so that it is right from the first samples on
        return in / std::sqrt(power.Low(in * in, share) / known + 1e-12f);
    }

private:
    Lag power;
    float known = 0;
};

struct Noise {
    uint32_t state = 0x2545f491;

    float Next() {  // -1 to 1
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return static_cast<float>(static_cast<int32_t>(state)) / 2147483648.f;
    }
};

struct Tone {
    float turn = 0;  // 0 to 1

    float Next(float turnsPerSample) {
        turn += turnsPerSample;
        turn -= std::floor(turn);
        return std::sin(2 * kPi * turn);
    }
};

// Like tanh: straight around 0, and never beyond 1.
inline float Saturate(float in) {
    const float x = Clamp(in, -3, 3);
    return x * (27 + x * x) / (27 + 9 * x * x);
}

}  // namespace dsp
