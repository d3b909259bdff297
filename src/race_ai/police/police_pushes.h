// Added forces that press a police car against the player's side or rear. They act only while PoliceImpactForcesEnabled is on.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

class PolicePushes : public DriverPart {
public:
    using DriverPart::DriverPart;
    void Apply();

private:
    void Crowd();
    void Ram();
    void PushFromBehind(float distance);
    void PushFromTheSide(float distance, bool linedUp);
    float Push(Vector3 direction, float acceleration, bool lifted);
};

}  // namespace RaceAI
