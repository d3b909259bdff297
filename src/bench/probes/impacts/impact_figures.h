// What frames with impact effects took, and what the effects did in them.
#pragma once

#include "engine/core.h"

// "mip1#2": what is compared, and which of its turns this is.
struct ArmLabel {
    std::string name;
    int block = 0;
    static ArmLabel Parse(std::string_view text);
};

// Milliseconds.
struct FrameSpread {
    double mean = 0;
    float p50 = 0, p95 = 0, p99 = 0, max = 0;
    static FrameSpread Of(const List<float>& times);
};

// All frames of one arm.
struct ImpactFigures {
    static constexpr int MaxFrames = 32768;  // whose times are kept

    List<float> Dt, Fx;            // ms of the frame, and of the effects in it
    std::array<int, 6> LiveMax{};  // particles of each type
    int TotalLiveMax = 0, EmitFrameMax = 0;
    int Bursts = 0, Emitted = 0, Pulses = 0;
    int Over50 = 0, Over33 = 0;  // frames
    int Blocks = 0;
    int Calls = 0, Rejected = 0;  // effects that the probe asked for
    double PulseMs = 0, GcBytes = 0;

    std::string ToText() const;
};
