// Lines over the picture, for whoever looks for a fault. They are seen through everything, for one frame or so many seconds.
#pragma once

#include "engine/math/matrix.h"
#include "engine/math/shapes.h"

class DebugLines {
public:
    static void Line(Vector3 from, Vector3 to, Color color = {1, 1, 0, 1}, float seconds = 0);
    static void Box(const Bounds& box, Color color = {1, 1, 0, 1}, float seconds = 0, const Matrix& place = {});
    static void Ball(Vector3 center, float radius, Color color = {1, 1, 0, 1}, float seconds = 0);
    static bool shown;   // true
};
