/*
 * Holds the lateral that the car steers for and limits how often it changes. Tick runs the timers
 * and, at each scan interval, passes a fresh GapChoice proposal to Consider, which accepts or
 * refuses it by commitment, settling and urgency. SwitchTo then stores the lateral and restarts
 * the timers. When the lateral has moved far enough from the lane it is measured from, Reanchor
 * measures everything from a nearer lane.
 */
#include "race_ai/planning/gap_switch.h"

#include "engine/math/random.h"
#include "race_ai/core/rival_driver.h"

namespace RaceAI {

float GapSwitch::FreeAheadHorizon() const { return tuning.freeAheadHorizonTime * driver.row.laneChangeEagerness; }
float GapSwitch::EscapeChangeTime() const {
    return driver.Blend(tuning.raceEscapeLaneChangeTime, driver.common.braveEscapeLaneChangeTime);
}
float GapSwitch::LeastEscapeTime() const { return driver.Blend(tuning.raceEscapeMinTime, driver.common.braveEscapeMinTime); }
bool GapSwitch::HasEscapeLane() const {
    return driver.IsRival() && tuning.raceEscapeLaneChangeTime > 0 && escape.freeTime >= LeastEscapeTime();
}

float GapSwitch::CommitTime() const {
    constexpr float kWeavingPolice = 0.3f;
    // Weaving police are bound for 0.3 s at most, so they can soon weave on.
    if (driver.IsPolice() && !driver.tactics.HasLaneTarget()) return std::min(tuning.gapSwitchCommitTime, kWeavingPolice);
    return driver.Blend(tuning.gapSwitchCommitTime, driver.common.braveGapSwitchCommitTime);
}

void GapSwitch::Tick(float seconds) {
    if (driver.start.IsBeforeStart()) {
        lateral = 0;
        return;
    }
    scanTimer -= seconds;
    commitTimer -= seconds;
    CountDown(reversalTimer, seconds);
    if (scanTimer <= 0) {
        scanTimer = tuning.gapScanDecisionInterval;
        // If the scan fails, the last lateral and escape stay in force until the next interval.
        if (driver.scan.Scan()) Consider(GapChoice(driver).Choose());
    }
    if (std::abs(lateral) >= tuning.reanchorThreshold) Reanchor();
}

void GapSwitch::Consider(const GapProposal& proposal) {
    // The way out is renewed even if the switch itself is refused below.
    escape = proposal.escape;
    const bool rival = driver.IsRival();
    if (driver.planner.usedInLastScan) {  // a plan has weighed all that already
        settling = false;
        return SwitchTo(proposal.lateral, true);
    }
    // This goes before the test below, because the end of settling can start a new hold that
    // IsCommitted has to see.
    if (settling) EndSettling();
    const bool moves = driver.moves.IsMove(proposal.lateral - lateral);
    auto urgent = [&] { return rival && (proposal.clearlyBetter || driver.moves.IsLaneThreatened(tuning.switchEmergencyTime)); };
    // Mere corrections pass at any time. A real move has to wait, unless the present way is
    // blocked or a rival has an urgent reason.
    if (moves && (settling || IsCommitted()) && !proposal.pathBlocked && !urgent()) return;
    const bool settles = moves && rival && tuning.switchSettleTolerance > 0;
    // A correction on the way must not end the settling, hence the |=.
    settling |= settles;
    SwitchTo(proposal.lateral, settles);
}

void GapSwitch::EndSettling() {
    constexpr float kTimeout = 2.5f;  // s after the commitment
    // He is still on his way. The commitment timer runs on below 0, so the wait ends 2.5 s after
    // it has run out, even if he never gets there.
    if (driver.IsRival() && commitTimer > -kTimeout && std::abs(driver.scan.ownLateral - lateral) > tuning.switchSettleTolerance)
        return;
    settling = false;
    // The hold can lengthen what is left of a commitment, but not shorten it.
    commitTimer = std::max(commitTimer, tuning.switchSettleHoldTime);
}

void GapSwitch::SwitchTo(float next, bool remembersSide) {
    // A correction changes the lateral too, but starts no timer.
    const float shift = next - std::exchange(lateral, next);
    if (!driver.moves.IsMove(shift)) return;
    commitTimer = CommitTime();
    // Without this, RecentSide keeps the side of an earlier switch.
    if (!remembersSide) return;
    reversalTimer = tuning.switchReversalWindow;
    lastSide = Sign(shift);
}

// The next lane becomes the car's own, and every lateral that anybody keeps moves with it: the aim in the world stays.
void GapSwitch::Reanchor() {
    constexpr float kLeastApart = 0.5f;  // m
    LaneTracker& lanes = driver.lanes;
    if (!lanes.Beside()) return;
    const Lane* nearest = nullptr;
    float apart = kNoLimit;
    for (const Lane& lane : lanes.All()) {
        // Times the sign, lanes on the side he makes for come out positive. A lane without a known
        // lateral counts as 0 and drops out below, as does the car's own.
        const float toward =
            lanes.LateralOf(lane, *lanes.Beside(), tuning.maxNeighbourLaneLateralDistance).value_or(0) * Sign(lateral);
        if (toward > kLeastApart && toward < apart) std::tie(nearest, apart) = std::pair(&lane, toward);
    }
    if (!nearest) return;
    lanes.SetCurrent(nearest);
    // With a lateral of 3.8 and the lane 3.5 m away, all shift by -3.5 and 0.3 is left; on the
    // other side, -3.8 becomes -0.3.
    const float by = -Sign(lateral) * apart;
    lateral += by;
    // Whatever stores a lateral between steps must be shifted here by the same amount, or it
    // points to another place on the road.
    driver.scan.Shift(by);
    driver.split.Shift(by);
    driver.lock.Shift(by);
    driver.planner.Shift(by);
}

void GapSwitch::Clear() {
    lateral = commitTimer = reversalTimer = lastSide = 0;
    scanTimer = Random::Value() * tuning.gapScanDecisionInterval;  // cars that appear together do not scan together
    settling = false;
    escape = {};
    driver.split.Clear();
    driver.planner.Forget();
    driver.scan.statics.clear();
}

}  // namespace RaceAI
