/*
 * Turns heat readings and frame counts into a step-back level, a frame cap and an average frame
 * rate. Time arrives only as an argument. Each Step compares the level that the heat asks for with
 * the present one, and Waited measures how long the difference has lasted before the level may
 * move.
 */
#include "graphics/adaptation/thermal_ladder.h"

#include <numeric>

namespace {
// The first call begins the wait.
double Waited(std::optional<double>& since, double now) {
    if (!since) since = now;
    return now - *since;
}
}  // namespace

void ThermalAutoLadder::Reset() {
    level = 0;
    reason.clear();
    lastChange = -INFINITY;
    upSince = downSince = std::nullopt;
}

int ThermalAutoLadder::Target(int thermal, bool budgetMissed) const {
    if (thermal >= 3) return MaxLevel;
    if (thermal < 2) return std::max(thermal, 0);
    // Level 3 holds itself: at reading 2 a recovered budget does not bring it back to 2, only a
    // cooler reading does.
    return level > 2 || (level == 2 && budgetMissed) ? 3 : 2;
}

bool ThermalAutoLadder::Step(double now, int thermal, bool budgetMissed) {
    const int target = Target(thermal, budgetMissed);
    // A need that pauses loses its waiting time, so both waits must be unbroken.
    if (target >= level) downSince.reset();
    if (target <= level) upSince.reset();

    if (thermal >= 3) return Set(MaxLevel, now, "critical");
    // After a change at 0 s and a need from 5 s on, the dwell is met at 15 s but the rise waits
    // until 30 s.
    if (target > level && Waited(upSince, now) >= UpDwell && now - lastChange >= UpInterval) {
        upSince = now;
        return Set(level + 1, now, level == 2 ? "budget" : "thermal" + std::to_string(thermal));
    }
    if (target < level && Waited(downSince, now) >= DownHold) {
        downSince = now;
        return Set(level - 1, now, "cool" + std::to_string(thermal));
    }
    return false;
}

bool ThermalAutoLadder::Set(int next, double now, std::string why) {
    if (std::exchange(level, next) == next) return false;
    reason = std::move(why);
    lastChange = now;
    return true;
}

float ThermalAutoLadder::ScaledRenderScale(float baseScale, float multiplier) {
    // Base 0.55 times 0.8 is 0.44 and is lifted to 0.5, while a base of 0.4 stays 0.4.
    return std::max(baseScale * multiplier, std::min(baseScale, MinRenderScale));
}

int ThermalAutoLadder::FpsCap(int level, int panelHz) {
    if (level < 3) return 0;
    return level == 3 && panelHz >= 120 ? 40 : 30;
}

int ThermalAutoLadder::Capped(int requested, int cap) {
    if (cap < 1) return requested;
    return requested >= 1 ? std::min(requested, cap) : cap;
}

int ThermalLockHold::Step(double now, int thermal) {
    if (LevelOf(thermal) >= level) {
        level = LevelOf(thermal);
        lowerSince.reset();
    } else if (Waited(lowerSince, now) >= ReleaseHold) {
        lowerSince = now;
        --level;
    }
    return CapOf(level);
}

int ThermalLockHold::CapOf(int level) {
    if (level < 1) return 0;
    return level == 1 ? ThermalAutoLadder::LockSeriousFps : ThermalAutoLadder::LockCriticalFps;
}

void FrameBudget::CountFrame(double now) {
    if (Waited(bucketStart, now) >= 1) {
        bucket = (bucket + 1) % BudgetSeconds;
        frames[bucket] = 0;
        filled = std::min(filled + 1, BudgetSeconds);
        bucketStart = now;
    }
    ++frames[bucket];
}

std::optional<float> FrameBudget::AverageFps() const {
    constexpr int kWhole = BudgetSeconds - 1;
    if (filled < kWhole) return std::nullopt;
    // The unfinished second is taken out: 1140 frames in the other 19 buckets give 60.
    return static_cast<float>(std::accumulate(frames.begin(), frames.end(), 0) - frames[bucket]) / kWhole;
}
