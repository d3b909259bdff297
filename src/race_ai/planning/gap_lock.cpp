/*
 * Keeps a leading rival on one lateral and counts the cars that he passes there. Tick decides
 * whether the lock applies and does the counting, and Follow takes over the planned lateral. Once
 * enough cars are passed, the locked lateral turns from one to keep into one to avoid, until
 * Follow locks the next. DropWhenBlocked and Shift keep the stored laterals fit for use.
 */
#include "race_ai/planning/gap_lock.h"

#include "race_ai/core/rival_driver.h"
#include "traffic/car/traffic_car.h"

namespace RaceAI {

bool GapLock::Applies() const {
    constexpr float kHysteresis = 3;  // m
    const bool tooWide = tuning.raceGapLockMaxVehicleWidth > 0 && driver.car.width > tuning.raceGapLockMaxVehicleWidth;
    if (tuning.raceGapLockPassCount < 1 || driver.IsPolice() || !driver.player || tooWide) return false;
    // With a least lead of 10 m the lock sets in above 10 and holds down to 7, so it does not
    // flicker at the limit. It reads active from the step before.
    return -Dot(driver.player.offset, driver.lanes.FlatRoadForward()) > tuning.raceGapLockMinLead - (active ? kHysteresis : 0);
}

void GapLock::Release() {
    locked.reset();
    avoided.reset();
    passed = 0;
}

void GapLock::Tick(float seconds) {
    constexpr float kExtraTolerance = 0.3f;  // m
    active = Applies();
    if (!active) Release();
    // The counting runs without a lock too, because the split counts passes as well and the list
    // of cars ahead must stay up to date.
    for (int cars = CountPassedCars(); cars > 0; --cars) {
        if (locked && std::abs(driver.scan.ownLateral - *locked) <= tuning.raceGapLockTolerance + kExtraTolerance) ++passed;
        if (driver.split.IsOnLine()) driver.split.CountPass();
    }
    driver.split.TickLimit(seconds);
}

// Those that have dropped behind in this step. A car that jumps there, as a recycled one does, was not passed.
int GapLock::CountPassedCars() {
    constexpr float kRange = 30, kHysteresis = 2;  // m
    const Vector3 road = driver.lanes.FlatRoadForward();
    closeAhead.swap(wereCloseAhead);
    closeAhead.clear();
    int count = 0;
    for (const TrafficSighting& other : driver.traffic.All()) {
        const float ahead = Dot(other.offset, road);
        // A car beyond the range drops off the list, so one that jumps from ahead to far behind is
        // not counted.
        if (std::abs(ahead) > kRange) continue;
        const bool wasAhead = std::ranges::find(wereCloseAhead, other.car->Id()) != wereCloseAhead.end();
        // A car gets on the list when more than 2 m ahead, and leaves it at 2 m behind. So a car
        // level with him is not counted again and again.
        if (ahead > (wasAhead ? -kHysteresis : kHysteresis)) closeAhead.push_back(other.car->Id());
        else if (wasAhead && std::abs(Dot(other.offset, RightOf(road))) <= tuning.raceGapLockPassLateral)
            count += !other.car->IsPhysicallySimulated() && !other.IsOncoming(road);
    }
    return count;
}

void GapLock::Follow(float planned) {
    if (!active) return;
    // A used-up lateral is noted for the planner to avoid, and the count starts anew even if the
    // plan stays there.
    if (IsUsedUp()) avoided = locked;
    else if (locked && std::abs(planned - *locked) <= tuning.raceGapLockTolerance) return;
    // Small drifts of the plan have returned above, so the lock does not creep along with them.
    locked = planned;
    passed = 0;
}

void GapLock::DropWhenBlocked() {
    active = Applies();
    if (!active || (locked && IsBlocked())) Release();
}

bool GapLock::IsBlocked() const {
    // Needs a locked lateral; DropWhenBlocked checks that first.
    const Band gap = Band::Around(
        *locked, std::max(0.2f, driver.car.HalfWidth() - driver.split.Allowance() - tuning.racePlanBlockerExtraSlack));
    // With 50 m/s desired, a car below 35 m/s is a blocker even when he has already slowed down to
    // its speed.
    const float slow = std::max(driver.scan.ownSpeed - 2, driver.speed.DesiredRaceKmh() / kKmhPerMps * 0.7f);
    return std::ranges::any_of(driver.scan.obstacles, [&](const GapObstacle& other) {
        return other.speed < slow && other.distance >= 0 && other.Gap() <= tuning.raceGapLockBlockedDistance &&
               other.band.Overlaps(gap);
    });
}

void GapLock::Shift(float by) {
    // The qualifier is needed, as the member of the same name hides the free function.
    RaceAI::Shift(locked, by);
    RaceAI::Shift(avoided, by);
}

}  // namespace RaceAI
