// What cameras beside the main one draw, and whether both ways to draw them give the same picture.
#pragma once

#include "engine/core.h"

class SecondaryCameraProbe {
public:
    static void Install();
    static void Uninstall();
    static void RunEquivalence();
    static void LogSummary();
    static void LogSummary(const std::string& memory, const std::string& regions);
};
