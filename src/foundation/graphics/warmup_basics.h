// What the warm-ups before a race share.
#pragma once

#include "engine/render/graphics_states.h"

using WarmupProgress = std::function<void(float)>;  // 0 to 1; may be empty

std::string WarmupEntryId(std::string_view platform, int tier);  // "Android.3"
std::string BuildStamp();                                        // version and build of the program

// By way of a file of that name in the temporary folder. None when it cannot be written or read.
std::optional<GraphicsStateCollection> LoadTrace(std::string_view bytes, const std::string& fileName);

// Milliseconds of real time.
class WarmupWatch {
public:
    double Elapsed() const;

private:
    double began = Now();
    static double Now();
};
