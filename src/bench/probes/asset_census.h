#pragma once

#include "engine/core.h"

// What the cars that nobody drives take of the memory.
class GraphicsBenchAssetCensus {
public:
    static Routine Run();
};
