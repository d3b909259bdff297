#pragma once

#include "bench/scenes/measured_frame.h"

// What the frames of a flight have cost: for each state, and along the lap.
class FlyoverFigures {
public:
    static constexpr double PlausibleMaxMs = 200;  // what is above is a broken reading

    // Each cell holds a bin's frames of one state, in which it was measured; ms.
    struct Bin {
        std::vector<double> Gpu, Cpu;
        std::vector<int> Frames;
        std::vector<double> GpuMax, Main, Rend, MainMax;
    };

    FlyoverFigures(int bins, int stateCount, float spikeThresholdMs);

    // The share is that of the lap. Without a cost the frame counts by its length.
    void Add(int state, float share, std::optional<FrameCost> cost, double frameMs);
    int Rejected() const { return rejected; }
    void Report(float lapLength, const std::function<std::string(int state)>& label) const;

private:
    struct Total {
        int frames = 0;
        FrameCost sum;
        double worstBinMain = 0, peakFrameMain = 0, worstGpu = 0;
        int worstBin = -1;
    };
    size_t Cell(int bin, int state) const { return static_cast<size_t>(bin * stateCount + state); }
    Total TotalOf(int state) const;
    void ReportBins(const char* line, const std::vector<double>& sums, float lapLength,
                    const std::function<std::string(int)>& label) const;

    const int bins, stateCount;
    const float spikeThresholdMs;
    Bin cells;
    std::vector<int> measured, spikes;  // frames of each state, and those of them whose work took longer
    int rejected = 0;
};
