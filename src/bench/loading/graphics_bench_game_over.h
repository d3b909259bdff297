// Ends race after race, and writes what the way from the finish to the results takes.
#pragma once

#include "bench/config.h"

class GraphicsBenchGameOver : public Object {
public:
    GraphicsBenchGameOver(const BenchConfig& config, std::function<Routine(std::string at)> waitGarage);
    Routine Run();
};
