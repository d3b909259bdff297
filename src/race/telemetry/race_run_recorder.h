#pragma once

#include "engine/events/event.h"

struct PlaytestRaceRow;

// Makes a run of every race that the player drives, and reports it when it is finished, quit or abandoned. It listens from the
// start of the program, and needs nothing in any scene.
class RaceRunRecorder {
public:
    [[clang::no_destroy]] static inline constinit Event<const PlaytestRaceRow&> RowReady;  // of each run that closes

    static void Bootstrap();
    static float TakeLastClosedRunDrivenKm();  // 0 when it has been taken, or there is none
};
