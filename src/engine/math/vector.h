// Vectors and rotations. x is right, y up, z forward, and the frame is left-handed: right = up × forward,
// and a positive turn is clockwise when one looks along the axis from its tip: a positive yaw turns the nose right.
#pragma once

#include "engine/math/numbers.h"

constexpr float kShortest = 1e-5f;  // a shorter vector has no direction

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vector2 operator*(Vector2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    constexpr Vector2& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vector2&) const = default;

    float Length() const { return std::sqrt(x * x + y * y); }
    Vector2 Normalized() const {  // zero when it has no direction
        const float length = Length();
        return length > kShortest ? *this / length : Vector2{};
    }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    static constexpr Vector3 Zero() { return {0, 0, 0}; }
    static constexpr Vector3 One() { return {1, 1, 1}; }
    static constexpr Vector3 Right() { return {1, 0, 0}; }
    static constexpr Vector3 Up() { return {0, 1, 0}; }
    static constexpr Vector3 Forward() { return {0, 0, 1}; }

    constexpr float& operator[](int i) { return i == 0 ? x : i == 1 ? y : z; }
    constexpr float operator[](int i) const { return i == 0 ? x : i == 1 ? y : z; }
    constexpr Vector3 operator+(Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator*(Vector3 o) const { return {x * o.x, y * o.y, z * o.z}; }  // each axis by its own
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 o) { return *this = *this + o; }
    constexpr Vector3& operator-=(Vector3 o) { return *this = *this - o; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    constexpr Vector3& operator/=(float s) { return *this = *this / s; }
    constexpr bool operator==(const Vector3&) const = default;

    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(LengthSquared()); }
    Vector3 Normalized() const {  // zero when it has no direction
        const float length = Length();
        return length > kShortest ? *this / length : Vector3{};
    }
    constexpr Vector3 Flat() const { return {x, 0, z}; }
};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vector4 operator+(Vector4 o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
    constexpr Vector4 operator-(Vector4 o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
    constexpr Vector4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
    constexpr bool operator==(const Vector4&) const = default;
};

constexpr Vector2 operator*(float s, Vector2 v) { return v * s; }
constexpr Vector3 operator*(float s, Vector3 v) { return v * s; }

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }
inline Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Clamp01(t); }
inline Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * Clamp01(t); }
constexpr Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
Vector3 MoveTowards(Vector3 current, Vector3 target, float maximumStep);
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float maximumSpeed, float seconds);
constexpr Vector3 Project(Vector3 v, Vector3 onto) {
    const float square = onto.LengthSquared();
    return square < kShortest * kShortest ? Vector3{} : onto * (Dot(v, onto) / square);
}
constexpr Vector3 ProjectOnPlane(Vector3 v, Vector3 normal) { return v - Project(v, normal); }
constexpr Vector3 Reflect(Vector3 v, Vector3 normal) { return v - normal * (2 * Dot(v, normal)); }
constexpr Vector3 Min(Vector3 a, Vector3 b) { return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)}; }
constexpr Vector3 Max(Vector3 a, Vector3 b) { return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)}; }
float Angle(Vector3 a, Vector3 b);                     // 0 to 180
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);
Vector3 ClampLength(Vector3 v, float maximum);

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static Quaternion AngleAxis(float angle, Vector3 axis);
    // Turns z first, then x, then y.
    static Quaternion Euler(float x, float y, float z);
    static Quaternion Euler(Vector3 angles) { return Euler(angles.x, angles.y, angles.z); }
    // Forward looks along `forward`, up as near to `up` as that allows.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up());
    static Quaternion FromTo(Vector3 from, Vector3 to);

    // a * b turns by b first.
    constexpr Quaternion operator*(Quaternion b) const {
        return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z,
                w * b.z + z * b.w + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
    }
    constexpr Vector3 operator*(Vector3 v) const {
        Vector3 q{x, y, z};
        Vector3 t = Cross(q, v) * 2;
        return v + t * w + Cross(q, t);
    }
    constexpr bool operator==(const Quaternion&) const = default;

    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }  // of a rotation, so of length 1
    Quaternion Normalized() const {                                   // no rotation when it has no length
        const float length = std::sqrt(x * x + y * y + z * z + w * w);
        return length < kShortest ? Quaternion{} : Quaternion{x / length, y / length, z / length, w / length};
    }
    Vector3 EulerAngles() const;                                      // 0 to 360 each; zeros for an all-zero rotation
};

constexpr float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
float Angle(Quaternion a, Quaternion b);
Quaternion Slerp(Quaternion a, Quaternion b, float t);
Quaternion SlerpUnclamped(Quaternion a, Quaternion b, float t);
Quaternion Lerp(Quaternion a, Quaternion b, float t);
Quaternion RotateTowards(Quaternion from, Quaternion to, float maximumAngle);
