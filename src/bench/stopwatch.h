// How long a piece of work takes, also in a run whose frames all last equally long.
#pragma once

#include "engine/standard.h"

class Stopwatch {
public:
    double Ms() const { return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count(); }
    void Restart() { begin = std::chrono::steady_clock::now(); }

private:
    std::chrono::steady_clock::time_point begin = std::chrono::steady_clock::now();
};
