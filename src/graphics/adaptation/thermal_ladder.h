// How far the game steps back at each heat, and how slowly. Times are seconds; `thermal` is a reading of DeviceThermal.
#pragma once

#include "engine/standard.h"

// Fewer pixels at first, then fewer frames.
class ThermalAutoLadder {
public:
    static constexpr int MaxLevel = 4;
    static constexpr int LockSeriousFps = 30, LockCriticalFps = 15;
    static constexpr float MinRenderScale = 0.5f;
    static constexpr std::array<float, MaxLevel + 1> ScaleByLevel = {1, 0.9f, 0.8f, 0.8f, 0.8f};

    double UpDwell = 10;     // for which the next level must be needed
    double UpInterval = 30;  // since the last change
    double DownHold = 60;    // for which less must be needed, for each level

    int Level() const { return level; }
    const std::string& Reason() const { return reason; }  // of the last change

    void Reset();
    int Target(int thermal, bool budgetMissed) const;
    bool Step(double now, int thermal, bool budgetMissed);  // whether the level has changed

    static float ScaleMultiplier(int level) { return ScaleByLevel[std::clamp(level, 0, MaxLevel)]; }
    static float ScaledRenderScale(float baseScale, float multiplier);
    static int FpsCap(int level, int panelHz);  // 0: none
    static int Capped(int requested, int cap);

private:
    bool Set(int next, double now, std::string why);

    int level = 0;
    std::string reason;
    double lastChange = -INFINITY;
    std::optional<double> upSince, downSince;
};

// Only fewer frames: at once, and back step by step.
class ThermalLockHold {
public:
    static constexpr double ReleaseHold = 30;

    int Level() const { return level; }
    void Reset() { *this = {}; }
    int Step(double now, int thermal);  // the cap

    static int LevelOf(int thermal) { return std::clamp(thermal - 1, 0, 2); }
    static int CapOf(int level);

private:
    int level = 0;
    std::optional<double> lowerSince;
};

// The frames of each of the last seconds.
class FrameBudget {
public:
    static constexpr int BudgetSeconds = 20;

    void CountFrame(double now);
    std::optional<float> AverageFps() const;  // none until all seconds but the present one are whole

private:
    std::array<int, BudgetSeconds> frames{};
    int bucket = 0, filled = 0;
    std::optional<double> bucketStart;
};
