// Has a plan searched for at each scan, keeps it, and tells the other parts what it asks of them.
#pragma once

#include "race_ai/perception/blocker_scan.h"
#include "race_ai/planning/plan_search.h"

namespace RaceAI {

class RacePlanner : public DriverPart {
public:
    using DriverPart::DriverPart;

    RacePlan plan;
    bool usedInLastScan = false;
    AccelerationEstimate acceleration;

    float Horizon() const;  // s
    bool IsInUse() const;
    std::optional<float> Plan();  // the lateral to make for; nothing without a plan
    void Forget() { valid = usedInLastScan = false; }
    void Shift(float by);
    void MeasureAcceleration(float seconds);

    float PlanAge() const { return static_cast<float>(Time::Now() - planTime); }
    bool IsFresh() const;
    bool IsTracked() const;  // agile rivals follow its path itself; the others only make for its target
    float SpeedCapKmh() const;
    std::optional<float> SideOnWhichItLeaves(const Blocker& blocker) const;  // -1 or 1
    float BodyAllowance(bool isPlayer) const;                                // m by which it may overlap another car
    std::optional<float> GoalLane() const { return search.GoalLateral(); }
    const std::vector<float>& LaneCentres() const { return search.Centres(); }

    float Agility() const;
    LateralModel Lateral() const;
    float LateralSpeedCap(float distance) const;  // from which it can still stop at a lateral so far off

private:
    PlanSituation Situation(bool hasFreshPlan) const;
    void AddInclinations(PlanSituation& situation, bool hasFreshPlan) const;
    void WeaveAlongLine();

    PlanSearch search{tuning};
    bool valid = false;
    double planTime = 0;
    struct {
        float speed = 0;  // along the road
        Vector3 pushed;
        double time = -1;
    } lastStep;
};

}  // namespace RaceAI
