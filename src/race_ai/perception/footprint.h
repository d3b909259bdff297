#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

// The room that something takes on the road, in the frame of the driver's lane.
struct Footprint {
    float lateral = 0, distance = 0;  // m, of its middle
    float halfWidth = 0, halfLength = 0;
    float speed = 0;  // m/s along the lane

    Band Across() const { return Band::Around(lateral, halfWidth); }
};

// On which sides something touches the car.
struct Sides {
    bool left = false, right = false;

    static Sides Of(float lateral) { return {lateral <= 0, lateral > 0}; }
    bool Any() const { return left || right; }
    Sides operator|(Sides other) const { return {left || other.left, right || other.right}; }
    float Allow(float push) const { return (push > 0 ? right : left) ? 0 : push; }  // none into what is touched
};

}  // namespace RaceAI
