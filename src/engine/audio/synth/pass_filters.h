#pragma once

#include "engine/objects/component.h"

// Takes the highs or the lows out of the source on its object.
class AudioPassFilters : public Component {
public:
    enum class Passes { Low, High };
    struct Stage {
        Passes passes = Passes::Low;
        float cutoff = 5000;  // Hz
        float resonance = 1;  // Q
    };

    void Add(const Stage& stage);  // behind those that it has

private:
    std::vector<Stage> stages;
};
