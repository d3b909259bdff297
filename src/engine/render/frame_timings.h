// What the last frames have cost. They are measured only while somebody asks for it in each frame, and told some frames later.
#pragma once

#include "engine/standard.h"

struct FrameTiming {
    uint64_t start = 0;      // when the frame began; tells two records apart
    // Milliseconds.
    double frame = 0;        // from its beginning to that of the next one
    double main = 0;         // the main thread's work and waiting
    double presentWait = 0;  // of it: until the screen had taken the picture
    double render = 0;       // of a thread that only draws: there is none
    double gpu = 0;          // 0: unknown
};

class FrameTimings {
public:
    static void Capture();   // of the frame that comes next
    // The newest ones first; answers how many there are.
    static int Latest(std::span<FrameTiming> into);
};
