#pragma once

#include "engine/math/vector.h"

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    // "#RRGGBB" or "#RRGGBBAA", the sign may be missing; nothing for any other text.
    static std::optional<Color> FromHex(std::string_view text);
    std::string ToHex() const;  // "RRGGBBAA"
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr bool operator==(const Color&) const = default;
};

Color Lerp(Color a, Color b, float t);
Color FromHsv(float hue, float saturation, float value);      // each 0 to 1
void ToHsv(Color color, float& hue, float& saturation, float& value);  // greys have hue 0
Color ToLinear(Color color);  // from the screen's curve to light
Color ToGamma(Color color);

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    constexpr bool Overlaps(Rect o) const { return o.x < Right() && o.Right() > x && o.y < Top() && o.Top() > y; }
    constexpr bool operator==(const Rect&) const = default;
};

// A box along the axes.
struct Bounds {
    Vector3 center, extents;  // extents: half the size

    static Bounds Between(Vector3 low, Vector3 high) { return {(low + high) / 2, (high - low) / 2}; }
    constexpr Vector3 Low() const { return center - extents; }
    constexpr Vector3 High() const { return center + extents; }
    constexpr Vector3 Size() const { return extents * 2; }
    void Include(Vector3 point);
    void Include(const Bounds& other);
    bool Contains(Vector3 point) const;
    bool Overlaps(const Bounds& other) const;
    Vector3 ClosestPoint(Vector3 point) const { return Min(Max(point, Low()), High()); }
    bool operator==(const Bounds&) const = default;
};

struct Matrix;
Bounds Moved(const Bounds& bounds, const Matrix& by);  // the box around the moved box

struct Ray {
    Vector3 origin, direction;
    Vector3 At(float distance) const { return origin + direction * distance; }
};

// Points on the side to which the normal points have a positive distance.
struct Plane {
    Vector3 normal;
    float distance = 0;
    float DistanceTo(Vector3 point) const { return Dot(normal, point) + distance; }
};

// The six sides of what a camera with this projection sees, normals inwards.
std::array<Plane, 6> FrustumPlanes(const Matrix& worldToClip);
bool Touches(const std::array<Plane, 6>& planes, const Bounds& bounds);
