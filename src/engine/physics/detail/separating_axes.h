// Boxes and triangles against each other, exactly: two convex things are apart when their shadows on one of a few axes are.
#pragma once

#include "engine/physics/detail/bullet.h"

struct TurnedBox {
    btTransform place;
    btVector3 half;

    static TurnedBox Around(const btCollisionShape& shape, const btTransform& place);  // a box is itself
    bool Holds(const btVector3& point) const;  // well within it
};

// How a box that moves along a straight way passes through something. Times are shares of that way.
struct Passage {
    float enter = -INFINITY, leave = INFINITY;  // before 0: they overlap at the start
    float closing = 0;                          // m of the way that lead into it, square to the side that it meets

    bool Meets() const { return enter <= leave && enter <= 1 && leave >= 0; }
};

Passage PassageOf(const TurnedBox& box, const btVector3& way, const TurnedBox& other);
Passage PassageOf(const TurnedBox& box, const btVector3& way, const btVector3 (&triangle)[3]);
