#pragma once

#include "engine/objects/scene_object.h"

class Road;

// Gives a part of a road's template a reflection probe, and a driver for it with two sets that follow from the road's course.
// Their cubes are drawn from the road itself, a few seconds before the camera comes by.
void AddRoadReflections(SceneObject& part, const Road& road);
