#pragma once

#include "engine/core.h"

// A picture of the car in each finish of its paint.
class GraphicsBenchFinishTour {
public:
    static Routine Run(std::string tag, bool garage, bool driving);
};
