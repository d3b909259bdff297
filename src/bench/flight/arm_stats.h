// What the frames of a measurement add up to. Nothing is filtered: means and shares of all that count.
#pragma once

#include "engine/core.h"

// Motion blur off and on in turns.
struct ArmStats {
    struct Side {
        double DtSum = 0;                             // s
        double GpuSum = 0, MainSum = 0, RendSum = 0;  // ms; the main thread's without waiting for the screen
        int DtN = 0, GpuN = 0;
        int Cap = 0;                   // frames within the budget
        int InterN = 0, InterYes = 0;  // frames of which it is known where they were drawn; not straight onto the screen

        double Dt() const { return DtN > 0 ? DtSum / DtN * 1000 : 0; }  // ms
        std::string Inter() const;
    };
    Side Off, On;
    int GpuSamples = 0;  // times that the card told, whatever they were of

    Side& Of(bool on) { return on ? On : Off; }
    void Add(bool on, double dt, double capMs);
    void AddInter(bool on, bool intermediate);
    void AddTiming(bool on, double gpu, double main, double rend);
    std::string ToText() const;
};

// One arm among several.
struct ArmAcc {
    double DtSum = 0, GpuSum = 0;  // s, ms
    double Draws = 0, SetPass = 0, Verts = 0;
    int DtN = 0, GpuN = 0, Cap = 0;
    int CN = 0;  // frames whose counters were added

    void AddFrame(double dt, double capMs);  // with the counters of the last picture
    void AddGpu(double ms) { GpuSum += ms, ++GpuN; }
    double Dt() const { return DtN > 0 ? DtSum / DtN * 1000 : 0; }  // ms
    std::string Gpu() const;
    std::string CapShare() const;
    std::string Short(const std::string& name) const;
    std::string Stats() const;
};

// Milliseconds that a frame may take to count as on time.
double FrameBudget(int framesPerSecond);
