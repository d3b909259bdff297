#pragma once

#include "engine/ui/rect_transform.h"

// Where content stands that does not fill its place.
enum class Alignment {
    UpperLeft, UpperCenter, UpperRight,
    MiddleLeft, MiddleCenter, MiddleRight,
    LowerLeft, LowerCenter, LowerRight,
};
constexpr float ShareAlong(Alignment alignment, Axis axis) {  // of the free space that lies left of the content, or above it
    int at = static_cast<int>(alignment);
    return static_cast<float>(axis == Axis::Horizontal ? at % 3 : at / 3) * 0.5f;
}
