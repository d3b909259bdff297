/*
 * Ties the plan search to one driver. Plan gathers the driver's state into a situation, runs the
 * search and keeps either the new plan or, if none is found, the previous one while it is fresh
 * and still clear. The other methods read that plan by its age to give a speed cap, a body
 * allowance or the side on which the car will pass a blocker. MeasureAcceleration supplies the
 * acceleration that the situation may count on.
 */
#include "race_ai/planning/race_planner.h"

#include "race_ai/core/rival_driver.h"
#include "vehicle/driving/inputs.h"

namespace RaceAI {

float RacePlanner::Horizon() const {
    return driver.IsPolice() ? driver.Police().planLookAheadSeconds : driver.common.planLookAheadSeconds;
}

bool RacePlanner::IsInUse() const {
    return tuning.useRacePlanner && (driver.IsRival() || driver.tactics.mayPlan) && tuning.racePlannerStep > 0 && Horizon() > 0;
}

bool RacePlanner::IsFresh() const {
    constexpr float kFreshFor = 0.5f;  // s
    return valid && IsInUse() && PlanAge() <= kFreshFor;
}

float RacePlanner::Agility() const { return driver.IsPolice() ? 1 : std::max(1.f, driver.row.lateralAgility); }
bool RacePlanner::IsTracked() const { return Lateral().profiled && usedInLastScan && IsFresh(); }

LateralModel RacePlanner::Lateral() const {
    const RivalCommonSettings& common = driver.common;
    const float agility = Agility();
    // Rates scale with agility, but the motion is profiled only above 1.001. Police have an
    // agility of exactly 1 and so never get a profiled motion, nor a tracked plan.
    return {tuning.maxLateralAcceleration * agility * common.racePlannerLateralAccelShare,
            common.raceLateralStopDeceleration * agility, common.racePlannerLateralSpeed * agility, agility > 1.001f};
}

float RacePlanner::LateralSpeedCap(float distance) const {
    const LateralModel model = Lateral();
    float cap = tuning.maxLateralSpeed;
    // The speed from which the car can still stop within the distance: 4 m/s² and 2 m give 4 m/s.
    if (model.stop > 0) cap = std::min(cap, std::sqrt(2 * model.stop * distance));
    return IsInUse() ? std::min(cap, model.cruise * driver.common.racePlannerLateralHeadroom) : cap;
}

std::optional<float> RacePlanner::Plan() {
    // Read before the search, which overwrites both the flag and the plan that freshness and the
    // pending escape refer to.
    const bool fresh = IsFresh();
    driver.lock.DropWhenBlocked();
    search.Prepare(Situation(fresh), driver.scan.laneCentres, driver.scan.obstacles);
    valid = search.Find(plan);
    if (valid) {
        planTime = Time::Now();
        if (plan.targetIsLine) WeaveAlongLine();
    } else {
        // A failed search leaves the old plan untouched. Its time is not renewed, so it can be
        // carried on only until it is half a second old.
        valid = fresh && !(plan.targetIsLine && driver.split.IsBanned()) && search.IsStillClear(plan, PlanAge());
    }
    usedInLastScan = valid;
    return valid ? std::optional(plan.target) : std::nullopt;
}

// The first edge aims a little beside the line, clear of the nearest cars, and the next one begins there.
void RacePlanner::WeaveAlongLine() {
    const float line = std::exchange(plan.target, driver.split.SlalomTarget(plan.target));
    const size_t first = plan.segments[0].kind == RacePlan::Segment::Kind::Stop ? 1 : 0;
    // When the first move does not end on the line, only the target shifts. Otherwise the next
    // segment's start moves along with this end, or the lateral would jump between them.
    if (plan.segments[first].to != line) return;
    plan.segments[first].to = plan.target;
    if (first + 1 < plan.segments.size()) plan.segments[first + 1].from = plan.target;
}

PlanSituation RacePlanner::Situation(bool hasFreshPlan) const {
    const RivalCommonSettings& common = driver.common;
    const TargetSpeed& speed = driver.speed;
    const bool rival = driver.IsRival();
    PlanSituation now;
    now.horizon = Horizon();
    now.discount = {rival ? common.planDiscountStartSeconds : kNoLimit, now.horizon, Clamp01(common.planDiscountEndWeight)};
    now.hardCollisionTime = rival ? common.planHardCollisionSeconds : kNoLimit;
    now.heedsPlayerSpeed = !driver.start.IsBeforeStart();
    now.sparesPlayer = rival;

    now.speed = std::max(0.f, driver.scan.ownSpeed);
    now.topSpeed = std::min(rival ? speed.DesiredRaceKmh() : driver.chaseSpeed.targetKmh, speed.curveLimitKmh) / kKmhPerMps;
    now.acceleration = (tuning.racePlannerMeasureAcceleration ? acceleration : AccelerationEstimate())
                           .ToPlanWith(tuning.racePlannerAcceleration);
    now.plannedBrake = std::max(1.f, speed.PlannedDeceleration());
    now.fullBrake = std::max(1.f, speed.FullDeceleration());
    now.lateral = driver.scan.ownLateral;
    now.lateralSpeed = driver.scan.ownLateralSpeed;
    now.halfWidth = driver.car.HalfWidth();
    now.followDistance = speed.FollowDistance();
    now.followTimeGap = speed.FollowTimeGap();
    now.bravery = driver.Bravery();
    now.model = Lateral();
    now.allowance = rival ? driver.moves.ScrapeAllowance() : 0;
    // Left at 0 otherwise, which keeps CollectLanes from adding lines at all.
    if (driver.split.IsEnabled() && !driver.split.IsBanned()) now.lineAllowance = driver.split.Allowance();
    AddInclinations(now, hasFreshPlan);
    return now;
}

void RacePlanner::AddInclinations(PlanSituation& now, bool hasFreshPlan) const {
    now.keptLateral = driver.gap.lateral;
    now.keepBonus = tuning.racePlannerKeepBonus + (driver.gap.IsCommitted() ? tuning.racePlannerCommitBonus : 0);
    if (hasFreshPlan) now.escapeLateral = plan.escapeLateral;
    // Time left until the planned move: a start at 0.8 s in a plan 0.3 s old leaves 0.5 s. An
    // overdue move counts as due now.
    now.escapeStartsIn = std::max(0.f, plan.escapeStart - PlanAge());
    now.lockedLateral = driver.lock.ToKeep();
    now.avoidedLateral = driver.lock.ToAvoid();
    now.avoidPenalty = driver.Blend(tuning.raceGapLockAvoidPenalty, driver.common.braveGapLockAvoidPenalty);
    now.lineCost = driver.row.EffectiveSqueezeLineCost();
    now.lateCollisionCost = driver.common.planLateCollisionCost;
    if (driver.IsRival()) return;
    now.goalLateral = driver.tactics.GoalLateral();
    now.goalBonus =
        std::max(driver.Police().planGoalBonus, driver.tactics.following ? driver.Police().rearFollowPlanBonus : -kNoLimit);
}

// Plan and lanes must move by the same amount, or the stored target would no longer match its
// lane.
void RacePlanner::Shift(float by) {
    plan.Shift(by);
    search.Shift(by);
}

float RacePlanner::BodyAllowance(bool isPlayer) const {
    return std::max(driver.moves.OverlapAllowance(), isPlayer ? 0 : plan.scrapeAllowance);
}

// A plan that accelerates freely is no cap: the car may do better than it has counted on.
float RacePlanner::SpeedCapKmh() const {
    constexpr float kFreeShare = 0.9f;
    if (!IsFresh()) return kNoLimit;
    const float age = PlanAge(), next = plan.SpeedAt(age + plan.stepTime);
    // Free means at least 90% of the assumed gain: at 4.5 m/s² and 0.25 s, from 20 m/s, a next
    // speed of 21.02 sets no cap and one of 20.5 does.
    float cap = next >= plan.SpeedAt(age) + plan.acceleration * plan.stepTime * kFreeShare ? kNoLimit : next;
    if (const float deceleration = driver.common.raceAnticipationDeceleration; deceleration > 0 && IsTracked()) {
        const float speed = driver.car.SpeedKmh() / kKmhPerMps;
        // A slower step farther ahead allows its speed plus what can be shed until then: 20 m/s in
        // 1 s at 6 m/s² allows 26 now. The current speed is the floor, so these steps only stop
        // the car from gaining.
        for (int step = FloorToInt(age / plan.stepTime) + 2; step <= plan.Steps(); ++step)
            cap = std::min(cap, std::max(speed, plan.speeds[step] + (step * plan.stepTime - age) * deceleration));
    }
    return std::min(kNoLimit, cap * kKmhPerMps);
}

// Finds the first step within the window at which the path clears the blocker, whose lateral is
// taken as fixed. Half widths of 1 and 0.95 m with 0.2 m of allowance need 1.75 m. No value means
// that the plan is stale or stays behind it.
std::optional<float> RacePlanner::SideOnWhichItLeaves(const Blocker& blocker) const {
    constexpr float kWindow = 3.5f;  // s
    if (!IsFresh()) return std::nullopt;
    const float clear = blocker.halfWidth + driver.car.HalfWidth() - BodyAllowance(blocker.isPlayer);
    const int first = Clamp(FloorToInt(PlanAge() / plan.stepTime), 0, plan.Steps());
    for (int step = first; step <= std::min(first + CeilToInt(kWindow / plan.stepTime), plan.Steps()); ++step)
        if (std::abs(plan.path[step] - blocker.lateral) >= clear) return Sign(plan.path[step] - blocker.lateral);
    return std::nullopt;
}

// Only steps count in which nothing but the engine has been at work.
void RacePlanner::MeasureAcceleration(float seconds) {
    constexpr float kLeastKmh = 10, kFullThrottle = 0.95f, kNoBrake = 0.05f, kMostHeadingErrorDeg = 8;
    const OwnCar& car = driver.car;
    if (acceleration.samples == 0) acceleration.value = tuning.racePlannerAcceleration;
    const Vector3 road = driver.lanes.FlatRoadForward();
    const float speed = Dot(car.Velocity(), road);
    const bool flatOut =
        car.SpeedKmh() > kLeastKmh && car.inputs->throttleInput >= kFullThrottle && car.inputs->brakeInput <= kNoBrake;
    // The time check rejects a previous sample that is older than about one step. Speed gained
    // from pushes is subtracted: 0.1 m/s in 0.02 s, of which 0.04 was pushed, counts as 3 m/s².
    if (flatOut && Time::Now() - lastStep.time <= 1.5f * seconds && !driver.start.IsLaunching() && !driver.start.IsBoosted() &&
        !driver.impacts.IsGuarding() && std::abs(driver.lanes.headingErrorDeg) < kMostHeadingErrorDeg &&
        !driver.player.IsNear() && !driver.traffic.IsTouching())
        acceleration.Add((speed - lastStep.speed - Dot(road, car.pushed - lastStep.pushed)) / seconds);
    // Stored even when the step was rejected, so that the next difference again spans a single
    // step.
    lastStep = {speed, car.pushed, Time::Now()};
}

}  // namespace RaceAI
