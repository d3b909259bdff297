#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"

// A closed line in a plane. Its corners are cut off again and again, so that it runs smoothly.
class Outline {
public:
    explicit Outline(List<Vector2> corners, int smoothing = 3);
    // The line and its mirror image at x = 0: corners from one end of the axis to the other.
    static Outline Mirrored(const List<Vector2>& corners, int smoothing = 3);

    float DistanceTo(Vector2 place) const;  // negative inside
    // The same from a table, for many questions.
    void MakeTable();
    float QuickDistanceTo(Vector2 place) const;
    const std::vector<Vector2>& Corners() const { return corners; }
    Vector2 Low() const { return low; }
    Vector2 High() const { return high; }

private:
    std::vector<Vector2> corners;
    Vector2 low, high;
    std::vector<float> table;
    int columns = 0, rows = 0;
};
