#pragma once

#include "engine/routines/routine.h"

// The game is always shown wider than high, whichever way the device is held.
class LandscapeOrientationGuard {
public:
    static void Bootstrap();  // at the start of the program
    static void Apply();

private:
    static void OnFocusChanged(bool focused);
    static Routine RestoreAutoRotationAsync();
};
