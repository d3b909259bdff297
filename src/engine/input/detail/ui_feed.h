#pragma once

#include "engine/standard.h"

// Tells the interface in each frame what the devices do.
class UiFeed {
public:
    // For text fields: a key that went down or repeats, and what was written.
    static void Press(std::string_view key, bool withCtrl);
    static void Write(std::string_view text);
};
