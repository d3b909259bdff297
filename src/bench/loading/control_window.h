// How smooth a race begins: from the end of its loading screen to the first seconds in which the player drives.
#pragma once

#include "engine/core.h"
#include "engine/render/frame_timings.h"

class ControlWindow {
public:
    static constexpr double ControlWindowSeconds = 10, IntroTimeout = 60;
    static constexpr int IntroHitchMax = 8, IntroTimingFrames = 8;

    // A long frame of the intro. What it went on comes some frames later.
    struct IntroHitch {
        double AtMs = 0;  // after the window opened
        double Dt = 0;    // ms
        int Frame = 0;
        double Main = -1, Gpu = -1, Rend = -1;            // ms
        double Err = std::numeric_limits<double>::max();  // ms between its length and that of the timing

        void Match(const FrameTiming& timing);  // takes the timing if it fits better than that before
        std::string ToText() const;
    };

    void ForgetRace() { introAt = controlAt = -1; }  // another load begins
    void Open(double ready);                         // s since the program began, like all moments here
    void OnIntro(double now);
    void OnControl(double now);
    void Frame(double now, double ms);  // of each frame, while it is open; this one may close it

    bool IsOpen() const { return open; }
    bool HasControl() const { return controlAt >= 0; }
    std::string FrameText() const;  // "introMs=100 controlMs=..."
    std::string HitchText() const;

private:
    void IntroFrame(double now, double ms);
    void ControlFrame(double now, double ms);
    void IntroTimings();
    std::string SinceReady(double moment) const;

    bool open = false;
    double ready = 0, introAt = -1, controlAt = -1;
    int introFrames = 0, introN50 = 0;  // N50: that took more than 50 ms
    int winFrames = 0, winN50 = 0, winN100 = 0;
    double introMax = 0, winMax = 0;  // ms
    double winMaxAt = 0;              // s of control
    List<IntroHitch> introHitches;
    uint64_t newestTiming = 0;
};
