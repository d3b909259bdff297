// Figures that the engine keeps about itself, for whoever measures:
//
//     if (std::optional<int64_t> draws = Counter::Read("Draw Calls Count")) ...
#pragma once

#include "engine/standard.h"

class Counter {
public:
    // A part of the engine makes one for each of its figures, as a static variable.
    Counter(const char* name, std::function<int64_t()> read);

    static std::optional<int64_t> Read(std::string_view name);  // nothing: nobody keeps such a figure
    static std::vector<std::string> Names();
};

int64_t HeapInUse();  // bytes that the program has asked for and not given back
