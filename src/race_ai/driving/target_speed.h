// How fast to go: the least of what the driver wants, what the bends allow and what the traffic allows. And the two assists
// that brake and push where the tyres are not enough.
#pragma once

#include "race_ai/perception/blocker_scan.h"

namespace RaceAI {

struct Pedals {
    float throttle = 0, brake = 0;  // 0 to 1
};

class TargetSpeed : public DriverPart {
public:
    using DriverPart::DriverPart;

    // Of the last step
    float targetKmh = kNoLimit, curveLimitKmh = kNoLimit;
    float followingLimitKmh = kNoLimit;  // by the gap to the leader alone

    Pedals Choose(float seconds);
    void Suspend() { targetKmh = curveLimitKmh = kNoLimit; }  // something else works the pedals
    float DesiredRaceKmh() const;

    // m/s²
    float BrakeCapability() const;
    float PlannedDeceleration() const;  // that a stop is planned with
    float HardestDeceleration() const { return std::max(PlannedDeceleration(), BrakeCapability()); }
    float FullDeceleration() const;  // that a plan takes for full braking

    float FollowDistance() const;  // m
    float FollowTimeGap() const;   // s

    void ApplyBrakeAssist(float seconds);
    void ApplyCatchUpAssist(float seconds);
    bool MayBePushed() const;
    void PushTowards(float speedKmh, float mostChange);  // along the road, never beyond the target speed

private:
    Pedals PedalsFor(bool trafficBinds) const;
    float CurveLimitKmh() const;
    float CurveAnticipationKmh(float lateralAcceleration) const;
    float TrafficLimitKmh(const BlockerAhead& ahead, float desiredKmh, float seconds);
    bool IsBeyondPlayer(const Blocker& blocker) const;
    float FollowingKmh(float gap, float leaderKmh, float desiredKmh) const;
    float ApproachLimitKmh(const Blocker& blocker, float leaderKmh, float followingKmh) const;
    float StoppingKmh(float gap, float leaderKmh, float deceleration) const;
    float BehindBlockerKmh(float gap, float leaderKmh) const;
    float DodgeLimitKmh(const Blocker& blocker, float leaderKmh, float side) const;
    float HoldBreakerKmh(float gap, float leaderKmh, float seconds);
    float PlowFloorKmh(const BlockerAhead& ahead) const;

    float brakeTargetKmh = kNoLimit;
    float boxedInFor = 0;  // s
    struct Braking {
        float forwardSpeed = 0;  // after the assist
        double time = -1;
    } lastBraking;
    std::optional<float> tyreDeceleration;  // m/s², as measured
};

}  // namespace RaceAI
