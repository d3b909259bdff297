#pragma once

#include "engine/core.h"

// What the distant scenery shows just now, in one line.
class VistaProof {
public:
    static std::string Line();
};
