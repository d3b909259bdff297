// Geometry as seen from above, where heights do not count.
#pragma once

#include "engine/math/vector.h"

inline constexpr float kLeastFlatLengthSqr = 0.001f;  // m²: anything shorter has no direction

constexpr float FlatLengthSqr(Vector3 v) { return v.x * v.x + v.z * v.z; }
constexpr float FlatDot(Vector3 a, Vector3 b) { return a.x * b.x + a.z * b.z; }
constexpr bool HasFlatDirection(Vector3 v) { return FlatLengthSqr(v) > kLeastFlatLengthSqr; }
inline float FlatDistance(Vector3 a, Vector3 b) { return std::sqrt(FlatLengthSqr(a - b)); }
inline Vector3 FlatDirection(Vector3 v) { return v.Flat().Normalized(); }
constexpr Vector3 RightOf(Vector3 flatForward) { return Cross(Vector3::Up(), flatForward); }

// How far along a segment, 0 to 1, it comes nearest to a point. The segment must have a flat length.
constexpr float NearestShare(Vector3 start, Vector3 segment, Vector3 point) {
    return Clamp01(FlatDot(point - start, segment) / FlatLengthSqr(segment));
}
