// Pictures of the drive at given distances, and which copies of its textures were loaded.
#pragma once

#include "bench/config.h"

class GraphicsBenchAutoDrive;

class FrameCapture : public Object {
public:
    FrameCapture(const BenchConfig& config, Ref<GraphicsBenchAutoDrive> drive);
    bool FrozenDue() const;
    Routine FrozenArms();
    void Tick();
    static Routine MipTrace(float seconds);
};
