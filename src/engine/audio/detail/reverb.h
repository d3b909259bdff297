#pragma once

#include "engine/standard.h"

namespace audio {

// Eight echoes that feed each other: the sound of a tunnel or a hall.
class Reverb {
public:
    // Adds the room's answer to the values, which are stereo.
    void Add(float* values, int frames, float fromGain, float toGain, float decaySeconds);
    void Clear();

private:
    static constexpr std::array<int, 8> kLengths = {1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797};  // frames, no common divisor
    std::array<std::array<float, 2797>, 8> lines{};
    std::array<int, 8> at{};
    std::array<float, 8> damped{};
};

}  // namespace audio
