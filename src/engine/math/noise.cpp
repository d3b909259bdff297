#include "engine/math/noise.h"

#include "engine/math/numbers.h"

namespace {

// How far a point lies along the slope of a corner of the grid.
float Along(int64_t cornerX, int64_t cornerY, float x, float y) {
    uint64_t mixed = static_cast<uint64_t>(cornerX) * 0x9E3779B97F4A7C15 ^ static_cast<uint64_t>(cornerY) * 0xC2B2AE3D27D4EB4F;
    mixed = (mixed ^ (mixed >> 29)) * 0xBF58476D1CE4E5B9;
    constexpr float kDiagonal = 0.70710678f;
    constexpr float kSlopes[8][2] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {kDiagonal, kDiagonal}, {-kDiagonal, kDiagonal}, {kDiagonal, -kDiagonal}, {-kDiagonal, -kDiagonal}};
    const auto& slope = kSlopes[mixed >> 61];
    return slope[0] * x + slope[1] * y;
}

float Soft(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

float Noise(float x, float y) {
    float left = std::floor(x), low = std::floor(y);
    int64_t column = ToInt64(left), row = ToInt64(low);
    x -= left;
    y -= low;
    float below = LerpUnclamped(Along(column, row, x, y), Along(column + 1, row, x - 1, y), Soft(x));
    float above = LerpUnclamped(Along(column, row + 1, x, y - 1), Along(column + 1, row + 1, x - 1, y - 1), Soft(x));
    constexpr float kSteepest = 0.70710678f;  // the furthest from zero that such a mixture comes
    return Clamp01(0.5f + LerpUnclamped(below, above, Soft(y)) * (0.5f / kSteepest));
}
