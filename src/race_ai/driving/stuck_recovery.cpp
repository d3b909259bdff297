#include "race_ai/driving/stuck_recovery.h"

#include "race_ai/core/rival_driver.h"

namespace RaceAI {

// Standing is not being stuck for police beside a player who stands, nor for a rival that waits for him on the grid.
bool StuckRecovery::IsWaiting() const {
    if (driver.lanes.IsMisaligned()) return false;
    const float crawlKmh = 3 * tuning.stuckSpeedThresholdKmh;
    const bool playerStands = driver.player.speedKmh < crawlKmh;
    if (driver.IsRival()) return playerStands && driver.start.IsBeforeStart();
    return driver.chaseSpeed.targetKmh < crawlKmh || (driver.tactics.launching && playerStands);
}

void StuckRecovery::Tick(float seconds) {
    const bool misaligned = driver.lanes.IsMisaligned();
    if (IsReversing()) {
        reverseTimer -= seconds;
        reversedFor += seconds;
        if (reverseTimer <= 0 && misaligned && reversedFor < tuning.maxReverseRecoverDuration) reverseTimer = seconds;
        return;
    }
    CountWhile(std::abs(driver.car.SpeedKmh()) < tuning.stuckSpeedThresholdKmh && !IsWaiting(), stuckTimer, seconds);
    if (stuckTimer < tuning.stuckTriggerTime * (misaligned ? 0.4f : 1)) return;
    stuckTimer = reversedFor = 0;
    reverseTimer = tuning.stuckReverseDuration;
}

// The gearbox takes a held brake at a standstill for the wish to go backwards.
void StuckRecovery::Reverse() {
    driver.speed.Suspend();
    driver.car.Drive(0, 1, driver.lanes.IsMisaligned() ? -Sign(driver.lanes.headingErrorDeg) : -driver.steering.value);
}

}  // namespace RaceAI
