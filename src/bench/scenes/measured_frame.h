// What the probes of the benchmark's scenes share: their lines, a frame's cost, and a program that is afterwards as it was.
#pragma once

#include "engine/core.h"
#include "engine/render/quality.h"
#include "engine/render/texture.h"

// Straight to the log, with numbers as the device writes them.
template <class... Values>
void LogProbe(std::string_view text, const Values&... values) {
    LogInfo(Format(Culture::Device(), text, values...));
}

struct FrameCost {
    double frame = 0, gpu = 0, render = 0;  // ms
    double main = 0;                        // ms of work, without the wait for the screen

    static std::optional<FrameCost> Latest();  // nothing while no frame has been measured
    FrameCost& operator+=(const FrameCost& other);
    FrameCost operator/(double count) const { return {frame / count, gpu / count, render / count, main / count}; }
};

// Holds what a probe changes for the whole program, and gives it back at its end. Meanwhile frames are drawn, window or not.
class KeptRendering {
public:
    KeptRendering();
    ~KeptRendering();
    KeptRendering(const KeptRendering&) = delete;

    static bool SetQualityLevel(const std::string& name);
    static void Uncap(int targetFrameRate);  // nor does the screen set the pace

private:
    std::vector<QualityLevel> levels;
    int level, targetFrameRate;
    TextureDetail::Anisotropy anisotropy;
    bool isWatched;
};

// The lines "key = value" of a file in the data folder; "#" begins a comment. Nothing when there is no such file.
struct OverrideFile {
    struct Line {
        std::string key, value;
    };
    std::string path, text;
    std::vector<Line> lines;

    static std::string PathOf(std::string_view name);
    static std::optional<OverrideFile> Read(std::string_view name);
};
