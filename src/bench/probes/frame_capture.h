// Pictures of the drive at given distances, and which copies of its textures were loaded.
#pragma once

#include "bench/config.h"
#include "bench/probes/capture_files.h"

class GraphicsBenchAutoDrive;
class Texture;

class FrameCapture : public Object {
public:
    FrameCapture(const BenchConfig& config, Ref<GraphicsBenchAutoDrive> drive);

    // With arms the game stands still at a mark, and the same picture is taken with each.
    bool FrozenDue() const;
    Routine FrozenArms();
    // Without, a few pictures in a row are taken on the way. Once a frame.
    void Tick();

    using Mips = std::map<Ref<Texture>, int>;  // the largest copy that is there, of each texture that streams
    static Mips LoadedMips();
    static std::string MipState(const Texture* texture);
    static void LogMipDiff(float mark, const std::string& armA, const std::string& armB, const Mips& a, const Mips& b);
    static void LogReflectionSources(float mark, const std::string& arm);

    static Routine MipTrace(float seconds, std::function<bool()> hasStarted);  // a line every half second

private:
    bool IsPastMark() const;
    Routine AwaitTextures() const;
    static Routine SavePicture(CaptureFiles files, std::string file);  // of this frame

    Ref<GraphicsBenchAutoDrive> drive;
    CaptureFiles files;
    List<float> marks;  // m
    List<std::string> arms;
    int frames = 0, settle = 0;
    int next = 0;  // mark
    int left = 0;  // pictures of it
};
