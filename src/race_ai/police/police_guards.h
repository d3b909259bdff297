// What keeps a police car on its wheels and out of spins.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

// rad/s² about the car's forward axis, and about the vertical. Both give up beyond 60 degrees.
float RightingAcceleration(float rollDeg, float rollRate);
float StraighteningAcceleration(float slipDeg, float slipRate);

class PoliceGuards : public DriverPart {
public:
    using DriverPart::DriverPart;

    int groundedWheels = 0;
    bool allWheelsGrounded = false;

    void KeepUpright(float seconds);
    void KeepFromSpinning(float seconds);
    void Forget() { lastSlipDeg.reset(); }

    // Now or a moment ago. Pushes would throw it over then.
    bool IsSideLifted() const { return sideLiftTimer > 0; }
    bool IsFrontLifted() const { return frontLiftTimer > 0; }

private:
    float sideLiftTimer = 0, frontLiftTimer = 0;  // s
    std::optional<float> lastSlipDeg;
};

}  // namespace RaceAI
