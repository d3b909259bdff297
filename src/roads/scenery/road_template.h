#pragma once

#include "engine/objects/scene_object.h"

class Road;

// All that one sees of a road and bumps into. What is only seen is worked out when a picture is first drawn.
Ref<SceneObject> MakeRoadTemplate(const Road& road);
