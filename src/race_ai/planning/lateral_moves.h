// How much room the car needs, and whether a move across the road can be made, by the last scan.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

struct GapObstacle;

class LateralMoves : public DriverPart {
public:
    using DriverPart::DriverPart;

    bool IsMove(float shift) const { return std::abs(shift) > tuning.gapSwitchMinDistance; }  // and no mere correction
    float SweptSpeed() const;                                                                 // m/s that a move is taken to have

    // m
    float SafetyMargin() const;
    float ScrapeAllowance() const { return std::max(0.f, -SafetyMargin() / 2); }  // on each side
    float OverlapAllowance() const;                                               // with that of a split
    float BodyHalf() const;                                                       // half the width that must stay free
    float LeastGapWidth() const;

    bool IsInTheWay(const GapObstacle& other, float lateral) const;  // what stands is given a wider berth
    bool IsBlocked(float to) const { return IsBlockedAlongside(to) || WouldHitOnTheWay(to); }
    bool IsLaneThreatened(float reactionTime) const;  // the chosen one, by something ahead in it

private:
    bool IsBlockedAlongside(float to) const;
    bool WouldHitOnTheWay(float to) const;
};

}  // namespace RaceAI
