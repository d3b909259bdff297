#pragma once

#include "engine/render/mesh_builder.h"

// Turns a line about the x axis: points are (x, distance from the axis). Seen from outside it runs from +x to -x.
// Corners that are sharper than about 40 degrees stay sharp.
void AddTurned(MeshBuilder& builder, const std::vector<Vector2>& line, int segments);
