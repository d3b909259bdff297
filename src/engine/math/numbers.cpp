#include "engine/math/numbers.h"

#include "engine/math/detail/damping.h"

float SmoothStep(float from, float to, float t) {
    t = Clamp01(t);
    return LerpUnclamped(from, to, t * t * (3 - 2 * t));
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maximumSpeed, float seconds) {
    if (seconds <= 0) return current;
    smoothTime = std::max(0.0001f, smoothTime);
    const float reach = maximumSpeed * smoothTime;
    float next = Damped(current, Clamp(current - target, -reach, reach), velocity, smoothTime, seconds);
    if ((target - current > 0) == (next > target)) {
        next = target;
        velocity = 0;
    }
    return next;
}

float Repeat(float value, float length) { return Clamp(value - std::floor(value / length) * length, 0, length); }

float PingPong(float value, float length) {
    float t = Repeat(value, length * 2);
    return length - std::abs(t - length);
}

float DeltaAngle(float from, float to) {
    float delta = Repeat(to - from, 360);
    return delta > 180 ? delta - 360 : delta;
}

float LerpAngle(float from, float to, float t) { return from + DeltaAngle(from, to) * Clamp01(t); }

float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float maximumSpeed, float seconds) {
    return SmoothDamp(current, current + DeltaAngle(current, target), velocity, smoothTime, maximumSpeed, seconds);
}

bool Approximately(float a, float b) {
    return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), std::numeric_limits<float>::denorm_min() * 8);
}

// The processor's rounding mode is to nearest, halves to even, and nobody changes it.
double RoundHalfEven(double value) { return std::nearbyint(value); }
float RoundHalfEven(float value) { return std::nearbyint(value); }

double RoundHalfEven(double value, int decimals) {
    double scale = std::pow(10.0, decimals);
    double scaled = value * scale;
    return std::isfinite(scaled) ? std::nearbyint(scaled) / scale : value;
}

namespace {
template <class Whole>
Whole Checked(double value) {
    if (std::isnan(value)) return 0;
    if (value <= static_cast<double>(std::numeric_limits<Whole>::min())) return std::numeric_limits<Whole>::min();
    if (value >= static_cast<double>(std::numeric_limits<Whole>::max())) return std::numeric_limits<Whole>::max();
    return static_cast<Whole>(value);
}
}  // namespace

int ToInt(double value) { return Checked<int>(value); }
int64_t ToInt64(double value) { return Checked<int64_t>(value); }
int RoundToInt(double value) { return Checked<int>(std::nearbyint(value)); }
int FloorToInt(double value) { return Checked<int>(std::floor(value)); }
int CeilToInt(double value) { return Checked<int>(std::ceil(value)); }
