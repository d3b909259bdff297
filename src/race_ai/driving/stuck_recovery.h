// Backs the car out when it has stopped moving, with the nose swinging towards the road.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

class StuckRecovery : public DriverPart {
public:
    using DriverPart::DriverPart;

    void Tick(float seconds);
    bool IsReversing() const { return reverseTimer > 0; }
    void Reverse();
    void Clear() { stuckTimer = reverseTimer = 0; }

private:
    bool IsWaiting() const;

    float stuckTimer = 0, reverseTimer = 0, reversedFor = 0;  // s
};

}  // namespace RaceAI
