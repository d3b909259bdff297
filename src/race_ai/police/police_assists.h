// How a police car keeps its place beside the player where engine and brakes alone would not.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

class PoliceAssists : public DriverPart {
public:
    using DriverPart::DriverPart;

    void Brake(float seconds);
    void CatchUp(float seconds);

    // Each answers whether it has worked the pedals in this step.
    bool ReverseToStandingPlayer();
    bool SlamBrakes();

private:
    bool HasGrip() const;
    float CatchUpGoalKmh() const;
    float CatchUpAcceleration(float speed) const;
    void BackUp(float beyond);  // the farther, m, the faster

    float lastAcceleration = 0;  // m/s², of catching up
};

}  // namespace RaceAI
