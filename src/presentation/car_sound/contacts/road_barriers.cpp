/*
 * Tells concrete from rail by the flat distance to the nearest railed point: with halfWidth 8, 3 m
 * and 10 m are concrete, 7 m is not. Without points all is concrete.
 */
#include "presentation/car_sound/contacts/road_barriers.h"

DESCRIBE(RoadBarriers) {
    FIELD(railed);
    FIELD(halfWidth);
}

bool RoadBarriers::IsConcreteAt(Vector3 point) const {
    constexpr float kBeyond = 1;  // m
    const Vector3 touched = transform->ToLocal(point).Flat();
    float nearest = INFINITY;
    for (const Vector3 middle : railed) nearest = std::min(nearest, Distance(middle.Flat(), touched));
    return nearest < halfWidth / 2 || nearest > halfWidth + kBeyond;  // in the middle stands a wall
}
