#pragma once

#include "engine/math/vector.h"

// Where the joint between two bones lies when they reach from `root` for `target` and bend towards `hint`. For a target that
// is too far they stretch out towards it.
Vector3 MiddleJoint(Vector3 root, Vector3 target, Vector3 hint, float firstLength, float secondLength);
