// All clocks of the game. Game time moves only from frame to frame; real time and the date always do, unless driven by hand.
#pragma once

#include "engine/standard.h"

class Time {
public:
    // Game time, in seconds: it stands still while the scale is 0. Within a physics step it is the step's own time.
    static double Now();
    static float Delta();
    // The same without the scale.
    static double UnscaledNow();
    static float UnscaledDelta();
    // Since the program began, also while a frame is slow or time is scaled.
    static double Real();
    // 100 ns units since the beginning of year 1: world time, and the time zone's distance from it.
    static int64_t UtcTicks();
    static int64_t LocalOffsetTicks();
    static int Frame();

    static float Scale();
    static void SetScale(float scale);
    static float PhysicsDelta();
    static void SetPhysicsDelta(float seconds);   // 0.02 to begin with
    static float LongestDelta();                  // a longer frame counts as this long
    static void SetLongestDelta(float seconds);
    static int TargetFrameRate();                 // -1: as fast as the screen takes pictures
    static void SetTargetFrameRate(int perSecond);
};

// Moves the clocks. The frame loop does it, and tests that need no loop.
class Clocks {
public:
    // From now on each frame moves every clock by this much, real time and date included; 0 gives real time back.
    static void DriveByHand(double secondsPerFrame);
    static bool DrivenByHand();
    static void SetDate(int64_t utcTicks);        // only while driven by hand
    static void BeginFrame();
    // Whether a physics step is due in this frame; if so, Time tells the step's time until EndSteps.
    static bool BeginStep();
    static void EndSteps();
    static void SleepUntilNextFrame(double framesPerSecond);
    // Back to how a new process begins.
    static void Reset();
};
