#pragma once

#include "engine/math/vector.h"

// The height of the road around a car, from 17 samples: the centre, then for each of eight directions, clockwise from ahead,
// one at half the radius and one at the whole. Samples that cannot be road are taken from a plane through the others.
class RoadRelief {
public:
    static constexpr int Directions = 8, Samples = 17;
    static constexpr float MaxSlope = 0.25f;
    static constexpr float MaxExtrapolation = 2;  // half radii beyond the inner ring

    float radius = 1;  // m
    std::array<float, Samples> heights{};

    Vector3 Offset(int sample) const;
    void Resolve(const std::array<std::optional<float>, Samples>& found, float restY);
    float HeightAt(Vector3 offset) const;

private:
    using Flags = std::array<bool, Samples>;
    std::optional<Vector3> FitPlane(const Flags& valid) const;  // height at the centre, slope along x, slope along z
};
