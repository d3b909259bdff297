#pragma once

#include "engine/standard.h"

// Charge, heat and cable, in one line.
class GraphicsBenchBattery {
public:
    static std::string Line(const std::string& at);
};
