// Small functions on numbers. Angles are degrees unless a name says otherwise.
#pragma once

#include "engine/standard.h"

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kToRadians = kPi / 180;
inline constexpr float kToDegrees = 180 / kPi;

template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> low, std::type_identity_t<T> high) {
    return value < low ? low : value > high ? high : value;  // 'not a number' stays what it is
}
constexpr float Clamp01(float value) { return Clamp(value, 0, 1); }
constexpr float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
// Where value stands between a and b, 0 to 1; 0 when they are equal.
constexpr float InverseLerp(float a, float b, float value) { return a == b ? 0 : Clamp01((value - a) / (b - a)); }
constexpr float Remap(float value, float fromA, float fromB, float toA, float toB) {
    return LerpUnclamped(toA, toB, InverseLerp(fromA, fromB, value));
}
constexpr float Sign(float value) { return value < 0 ? -1.f : 1.f; }  // 1 for 0
inline float MoveTowards(float current, float target, float maximumStep) {
    if (std::abs(target - current) <= maximumStep) return target;
    return current + (target > current ? maximumStep : -maximumStep);
}
float SmoothStep(float from, float to, float t);

// Follows a target like a critically damped spring and never passes it. `velocity` is carried between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maximumSpeed, float seconds);

float Repeat(float value, float length);           // 0 up to, not including, length
float PingPong(float value, float length);
float DeltaAngle(float from, float to);            // the short way, -180 to 180
float LerpAngle(float from, float to, float t);
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float maximumSpeed, float seconds);

bool Approximately(float a, float b);

// To the nearest whole number, halves to the even one.
double RoundHalfEven(double value);
float RoundHalfEven(float value);
double RoundHalfEven(double value, int decimals);

// To a whole number, checked: what is not a number becomes 0, what does not fit the nearest that does.
int ToInt(double value);          // the part before the point
int64_t ToInt64(double value);
int RoundToInt(double value);     // halves to the even one
int FloorToInt(double value);
int CeilToInt(double value);
