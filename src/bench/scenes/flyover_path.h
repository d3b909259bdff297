#pragma once

#include "engine/core.h"

// A closed line through points, by metres from the first of them.
class FlyoverPath {
public:
    bool BuildPath(const std::vector<Vector3>& waypoints);  // false: it would be no lap
    float Length() const { return distances.back(); }
    int PointCount() const { return static_cast<int>(points.size()); }
    Vector3 PointAt(float metres) const;

private:
    std::vector<Vector3> points;
    std::vector<float> distances{0};  // of each point, and at last of the first one again
};
