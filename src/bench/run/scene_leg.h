// One change of scene, from the request on.
#pragma once

#include "bench/loading/graphics_bench_load_time.h"

class SceneLeg {
public:
    explicit SceneLeg(const std::string& scene);
    double Ms() const;  // since the request
    bool IsComplete() const;
    Routine Wait() const;  // not for ever: ask then whether it is complete

private:
    const int loadsBefore = GraphicsBenchLoadTime::Completed;
    const double begin = Time::Real();
};
