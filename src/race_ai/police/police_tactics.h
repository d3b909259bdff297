// What a police car is about in this step: launching, following, ramming, blocking, evading or backing off. All of it is worked
// out anew each step, in a fixed order.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

// A time or a margin that grows with the pressure from behind, up to no limit.
float PressureScaled(float value, float pressure);

class PoliceTactics : public DriverPart {
public:
    using DriverPart::DriverPart;

    bool launching = false;  // until it has reached its place after the start
    bool following = false;  // a rear car close behind the player
    bool ramming = false;
    bool blocking = false;  // cutting in ahead of him, or being there
    bool evading = false;   // a front car with traffic in its way and him close behind
    bool mayPlan = false;
    float laneTarget = 0;    // the lateral for ramming or blocking
    double graceUntil = -1;  // of a grace that the chase has granted

    void Tick(float seconds);
    void AimLaneTarget();  // with each scan
    void BeginResetBraking();

    bool IsInGrace() const;  // it follows, but does not press
    bool IsResetBraking() const { return resetBrakeTimer > 0; }
    bool IsBackingOff() const { return backOffTimer > 0; }
    bool IsPressing() const { return pressTimer > 0; }
    bool HasLaneTarget() const { return ramming || blocking; }
    bool MayPushSideways() const;
    bool YieldsPlayersLane() const;
    std::optional<float> GoalLateral() const;
    float LaneTargetSpeed() const;  // m/s sideways
    float EvasionScale() const { return evading ? 1.5f : 1; }
    float WantedLead() const;  // m ahead of the player

private:
    void NarrowBody();
    bool IsLaunching();
    void ChooseAttack(float seconds);
    void TickContact(float seconds);
    bool MayBlock(bool blocked, float seconds);
    float OwnCorridorReachTime() const;
    bool IsSlowTrafficAheadOfPlayer() const;
    float CornerOffset() const;
    float MergedOffset(float corner, float merge) const;

    std::optional<float> bodyWidth;  // m, once it was narrowed
    bool reachedPlace = false;
    float ramSide = 0;       // of the player; 0 before the first ram
    float misalignment = 0;  // 0 to 1: a rammer that is not lined up drops back first

    // s
    float resetBrakeTimer = 0, pressTimer = 0, backOffTimer = 0;
    float trafficHoldTimer = 0, blockHoldTimer = 0;
    float inContactFor = 0, playerSlidesFor = 0, playerLiftedFor = 0;
};

}  // namespace RaceAI
