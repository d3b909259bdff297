#pragma once

// Into how many parts the wheels' physics steps are cut.
enum class Torvex_WheelSubstepProfile { Realistic, Arcade, OffRoad, HighSpeed };

struct WheelSubsteps {
    float speedThreshold;  // m/s
    int below, above;      // parts of a step below and from that speed
};
