// The speed that a police car wants: the player's, corrected by how far it is from its place beside him.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

class PoliceSpeed : public DriverPart {
public:
    using DriverPart::DriverPart;

    float targetKmh = 0;
    bool brakesHard = false;  // in the player's way

    void CountDownBrakeCheck(float seconds);
    void Choose();
    bool IsBrakeChecking() const { return brakeCheckTimer > 0; }
    float BehindPlace() const;     // m
    float FarBehind() const;       // 0 to 1
    float CatchUpOverKmh() const;  // by which it may be faster than the player

private:
    float ChooseKmh();
    float LaunchKmh() const;
    std::optional<float> FrontBrakingKmh();
    float FormationKmh() const;
    bool IsAtRearQuarter() const;
    float FullKmh() const;
    float SlowTrafficReachTime() const;

    float brakeCheckTimer = 0, brakeCheckCooldown = 0;  // s
};

}  // namespace RaceAI
