#pragma once

#include "engine/core.h"

// How long it takes to read packed content, as a whole and piece by piece.
class GraphicsBenchBundleMicro {
public:
    static Routine Run(std::string folder, int repetitions, List<std::string> sets);
};
