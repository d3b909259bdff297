// Writes a line for each frame that took much longer than its neighbours, and says what else happened in it.
#pragma once

#include "engine/core.h"

class GraphicsBenchHitchProbe : public Component {
public:
    static void Install(float hitchMs);
    static void LogSummary();  // and leaves
    static void MarkProbe(const std::string& name);  // this frame is longer because of us

    static inline std::function<int()> PsoCount = [] { return -1; }, VariantCount = [] { return -1; };
};
