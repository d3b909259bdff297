// What the loading screen has done before a race, so that its first frames do not stutter.
#pragma once

#include "engine/routines/routine.h"

using WarmupProgress = std::function<void(float)>;  // 0 to 1

// Shaders are compiled when they are first drawn with: nothing is prepared ahead yet.
class PsoWarmup {
public:
    static Routine Run(WarmupProgress progress) { co_return progress(1); }
};

class FirstRaceDrawWarmup {
public:
    static bool Due() { return false; }
    static Routine Run(WarmupProgress progress) { co_return progress(1); }
    static void LogSkip() {}
};

// Textures lie in memory as a whole.
class MipStreamingBudget {
public:
    static void BeginRace() {}
};
