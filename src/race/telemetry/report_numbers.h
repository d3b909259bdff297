// Numbers on their way into reports. One that is not finite stands for none, and is left out there.
#pragma once

#include "engine/math/numbers.h"
#include "engine/text/format.h"

inline constexpr float kNoNumber = std::numeric_limits<float>::quiet_NaN();

inline double Rounded(double value, int decimals) { return std::isfinite(value) ? RoundHalfEven(value, decimals) : kNoNumber; }
inline float RatioOrNone(float part, float whole) { return whole > 0 ? part / whole : kNoNumber; }

template <class Number>
std::string NumberText(Number value, std::string_view pattern) {
    return std::isfinite(value) ? ToText(value, pattern) : "";
}
