// A speed figure:
//
//     MEASURE("hooks") {
//         ...prepare...
//         return {SecondsOf([&] { Loop::RunFrame(); }) * 1000, "ms"};
//     }
#pragma once

#include "engine/standard.h"

struct Figure {
    double value;
    std::string unit;
    double ratio = 0;       // to the yardstick, measured in the same run
    std::string yardstick;
};

// The time of one call: the median of many, each measured over enough calls to tell.
double SecondsOf(const std::function<void()>& call);

// In the processor's time of all threads: without a graphics card, that is what a picture costs.
inline double ProcessorMsOf(const std::function<void()>& work) {
    const std::clock_t began = std::clock();
    work();
    return static_cast<double>(std::clock() - began) * 1000 / CLOCKS_PER_SEC;
}

// Each begins with an untouched world.
std::vector<double> InOwnProcess(const std::function<std::vector<double>()>& work);

struct Measurement {
    Measurement(std::string name, std::function<Figure()> measure);
};

#define MEASURE_JOIN_(a, b) a##b
#define MEASURE_JOIN(a, b) MEASURE_JOIN_(a, b)
#define MEASURE(name) MEASURE_AS(name, MEASURE_JOIN(Measure, __COUNTER__))
#define MEASURE_AS(name, Function) MEASURE_AS_(name, Function)
#define MEASURE_AS_(name, Function)                            \
    static Figure Function();                                  \
    static const Measurement registered##Function(name, Function); \
    static Figure Function()
