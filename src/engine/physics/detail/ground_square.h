// What was found in a square of the ground, for the next short ray that goes down there: wheels and traffic ask in every step.
#pragma once

#include "engine/physics/detail/bullet.h"

struct GroundSquare {
    static constexpr float kSide = 4, kMargin = 0.5f;  // m; a wheel's ray leans, and may end a little outside

    float x = INFINITY, z = INFINITY;  // m, of the lowest corner

    static GroundSquare Below(const btVector3& point) {
        return {std::floor(point.x() / kSide) * kSide, std::floor(point.z() / kSide) * kSide};
    }
    bool operator==(const GroundSquare&) const = default;
    btVector3 Low() const { return {x - kMargin, -kEnd, z - kMargin}; }
    btVector3 High() const { return {x + kSide + kMargin, kEnd, z + kSide + kMargin}; }
    bool Holds(const btVector3& point) const {
        const btVector3 low = Low(), high = High();
        return point.x() > low.x() && point.x() < high.x() && point.z() > low.z() && point.z() < high.z();
    }
    // Neighbours get different numbers.
    size_t Number() const {
        return static_cast<size_t>(static_cast<int64_t>(x / kSide) * 37 + static_cast<int64_t>(z / kSide) * 11);
    }
    static bool IsWithinReach(const btVector3& point) { return std::abs(point.x()) < kEnd && std::abs(point.z()) < kEnd; }

private:
    static constexpr float kEnd = 1e6f;  // m
};
