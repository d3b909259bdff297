// What the cars that nobody drives take of the memory.
#pragma once

#include "engine/core.h"

class GraphicsBenchAssetCensus {
public:
    static Routine Run();

private:
    static void LogScenes();
    static void LogCars();
    static void LogMem(std::string_view when);
};
