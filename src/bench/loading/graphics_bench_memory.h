// How much memory the game takes, and ballast to see how it gets on with less.
#pragma once

#include "engine/core.h"

class GraphicsBenchMemory {
public:
    static void Install();
    static int FootprintMB();  // the process's proportional share of all that it uses
    static int AvailableMB();
    static int FrameFootprintMB();  // what is resident: quick enough for every frame
    static constexpr const char* FrameFootprintSource = "rss";
    static int Sample();  // FootprintMB, which also raises the peak
    static inline int PeakMB = 0, BallastMB = 0, LowMemoryCount = 0;

    static std::string Fields();
    static int AllocBallast(int megabytes, const std::string& label);  // answers how many it got
    static void BeginStatusSample();  // in the background
    static bool TryEndStatusSample(std::string& fields, std::string& regions);
    static std::string RegionsText() { return {}; }  // this platform has no such lists
    static std::string ImagesText() { return {}; }
    static void SampleGameplayFrame() {}
};
