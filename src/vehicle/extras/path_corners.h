// Questions to a way that is given by its corners; it has at least one.
#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"

Vector3 PointAlong(const List<Vector3>& corners, float metres);    // its end when it is shorter
float MetresUpTo(const List<Vector3>& corners, Vector3 place);     // to where it comes nearest
float TightestRadius(const List<Vector3>& corners, float metres);  // within so many from its beginning; 5 to 1000 m
