// How much memory the game takes, and ballast to see how it gets on with less.
#pragma once

#include "engine/core.h"

class GraphicsBenchMemory {
public:
    static void Install();
    // All in MB; -1 when nobody knows.
    static int FootprintMB();  // what is resident
    static int AvailableMB();
    static int FrameFootprintMB() { return FootprintMB(); }  // it is quick enough for every frame
    static constexpr const char* FrameFootprintSource = "rss";
    static int Sample();  // FootprintMB, which also raises the peak
    static inline int PeakMB = -1, BallastMB = 0, LowMemoryCount = 0;

    static std::string Fields();  // "footMB=512 ...", with a sample of its own
    static std::string FieldsOf(int footprint, int available);
    static int AllocBallast(int megabytes, const std::string& at);  // for good; answers how many it got
    static void BeginStatusSample();                                // in the background
    static bool TryEndStatusSample(std::string& fields, std::string& regions);
    static std::string RegionsText() { return {}; }  // this platform has no such lists
    static std::string ImagesText() { return {}; }
    static void LogRegions(const std::string& at);
    static void SampleGameplayFrame() {}
};
