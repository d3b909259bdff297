#include "bench/scenes/flyover_figures.h"

FlyoverFigures::FlyoverFigures(int bins, int stateCount, float spikeThresholdMs)
    : bins(bins),
      stateCount(stateCount),
      spikeThresholdMs(spikeThresholdMs),
      measured(static_cast<size_t>(stateCount)),
      spikes(measured) {
    const size_t count = Cell(bins, 0);
    for (auto* sums : {&cells.Gpu, &cells.Cpu, &cells.GpuMax, &cells.Main, &cells.Rend, &cells.MainMax}) sums->resize(count);
    cells.Frames.resize(count);
}

void FlyoverFigures::Add(int state, float share, std::optional<FrameCost> known, double frameMs) {
    const auto isPlausible = [](double ms) { return ms >= 0 && ms <= PlausibleMaxMs; };
    FrameCost cost = known.value_or(FrameCost{.frame = frameMs});
    ++measured[static_cast<size_t>(state)];
    spikes[static_cast<size_t>(state)] += cost.main > spikeThresholdMs;
    if (!isPlausible(cost.main)) cost.main = 0;
    if (!isPlausible(cost.render)) cost.render = 0;
    if (!isPlausible(cost.frame)) cost.frame = frameMs;
    if (!isPlausible(cost.gpu)) {
        ++rejected;
        return;
    }
    const size_t cell = Cell(Clamp(ToInt(share * static_cast<float>(bins)), 0, bins - 1), state);
    cells.Gpu[cell] += cost.gpu;
    cells.Cpu[cell] += cost.frame;
    cells.Main[cell] += cost.main;
    cells.Rend[cell] += cost.render;
    ++cells.Frames[cell];
    cells.GpuMax[cell] = std::max(cells.GpuMax[cell], cost.gpu);
    cells.MainMax[cell] = std::max(cells.MainMax[cell], cost.main);
}

FlyoverFigures::Total FlyoverFigures::TotalOf(int state) const {
    Total total;
    for (int bin = 0; bin < bins; ++bin) {
        const size_t cell = Cell(bin, state);
        const int frames = cells.Frames[cell];
        if (frames == 0) continue;
        total.frames += frames;
        total.sum += {cells.Cpu[cell], cells.Gpu[cell], cells.Rend[cell], cells.Main[cell]};
        total.worstBinMain = std::max(total.worstBinMain, cells.Main[cell] / frames);
        total.peakFrameMain = std::max(total.peakFrameMain, cells.MainMax[cell]);
        if (const double gpu = cells.Gpu[cell] / frames; gpu > total.worstGpu) total.worstGpu = gpu, total.worstBin = bin;
    }
    return total;
}

void FlyoverFigures::Report(float lapLength, const std::function<std::string(int)>& label) const {
    for (int state = 0; state < stateCount; ++state) {
        const Total total = TotalOf(state);
        if (total.frames == 0) continue;
        const FrameCost mean = total.sum / total.frames;
        const std::string name = label(state);
        LogProbe("FLYOVER TOTAL state={0} frames={1} gpu={2:F2}ms cpu={3:F2}ms worstBin={4} worstGpu={5:F2}ms", name,
                 total.frames, mean.gpu, mean.frame, total.worstBin, total.worstGpu);
        LogProbe(
            "FLYOVER CPU state={0} mainWork={1:F2}ms worstBinMain={2:F2}ms peakFrameMain={3:F2}ms renderThread={4:F2}ms "
            "gpu={5:F2}ms interval={6:F2}ms => {7}",
            name, mean.main, total.worstBinMain, total.peakFrameMain, mean.render, mean.gpu, mean.frame,
            mean.main > mean.gpu ? "CPU-BOUND" : "gpu-bound");
        // No garbage is collected in this program.
        const int slow = spikes[static_cast<size_t>(state)];
        LogProbe("FLYOVER GC state={0} collections={1} spikesOver{2:F2}ms={3} ofWhichOnAgcFrame={4} spikeRate={5:F2}% => {6}",
                 name, 0, spikeThresholdMs, slow, 0, slow * 100.0 / measured[static_cast<size_t>(state)],
                 slow == 0 ? "no spikes" : "spikes are NOT gc");
    }
    ReportBins("FLYOVER MBIN ", cells.Main, lapLength, label);
    ReportBins("FLYOVER BIN ", cells.Gpu, lapLength, label);
}

void FlyoverFigures::ReportBins(const char* line, const std::vector<double>& sums, float lapLength,
                                const std::function<std::string(int)>& label) const {
    for (int bin = 0; bin < bins; ++bin) {
        std::string states;
        for (int state = 0; state < stateCount; ++state)
            if (const int frames = cells.Frames[Cell(bin, state)]; frames > 0)
                states += Format(Culture::Device(), " {0}={1:F2}/{2}", label(state), sums[Cell(bin, state)] / frames, frames);
        if (!states.empty())
            LogProbe("{0}{1} d={2:F0}{3}", line, bin, lapLength * static_cast<float>(bin) / static_cast<float>(bins), states);
    }
}
