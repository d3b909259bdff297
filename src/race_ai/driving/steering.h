// Steers along the arc through a point on the lane ahead, moved aside to where the car wants to be.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

// Degrees of the front wheels for the arc through a point in the car's own frame.
float PursuitAngleDeg(Vector3 localAim, float wheelbase);
// The input that the car's dead zone and steering curve turn into `steer`.
float UndoSteerProcessing(float steer, float deadzone, float curveFactor);

class Steering : public DriverPart {
public:
    using DriverPart::DriverPart;

    float value = 0;  // -1 left to 1 right

    void Aim(float seconds);
    float AsInput() const;
    float RoadYawWindow() const;  // m

private:
    Vector3 AimPoint() const;
    float AimLateral(float lookAhead) const;
};

}  // namespace RaceAI
