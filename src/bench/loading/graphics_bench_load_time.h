// Writes how long each change of scene took, stage by stage.
#pragma once

#include "bench/config.h"

class GraphicsBenchLoadTime : public Component {
public:
    static void Configure(const BenchConfig& config);
    static void Install();
    static std::string NextArm();

    static inline int Completed = 0;  // loads so far
    static inline std::string LastKind;
    static inline bool GarageAfterLast = false;
    static inline bool ControlWindowDone = false;
};
