// How much memory the program takes just now, in MB; -1: nobody knows.
#pragma once

#include "engine/core.h"

struct MemoryFigures {
    double allocated = 0;  // what the program has asked for
    double reserved = 0;   // what the system holds for it
    double graphics = 0;
    double textures = 0;     // that do not stream
    double texturesNow = 0;  // all of them

    static MemoryFigures Now();
};
