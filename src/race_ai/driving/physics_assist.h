// Tyres alone are too slow for weaving through dense traffic. This moves the body sideways towards the chosen lateral, and turns
// the nose into that move.
#pragma once

#include "race_ai/lanes/lane.h"

namespace RaceAI {

class PhysicsAssist : public DriverPart {
public:
    using DriverPart::DriverPart;

    void Apply(float seconds);
    float FadeIn(Vector3 along) const;  // 0 to 1: assists come in with the speed

private:
    float RivalLateralSpeed(const LanePlace& lane) const;
    float PlannedLateralSpeed(float actual) const;
    float PoliceLateralSpeed(const LanePlace& lane) const;
    float NearPlayer(const LanePlace& lane, float wanted) const;
    float TurnNose(const LanePlace& lane, float lateralSpeed, float strength);
    bool IsPressing() const;
};

}  // namespace RaceAI
