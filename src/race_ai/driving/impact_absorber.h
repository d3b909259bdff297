// What traffic does to the car is mostly taken back: knocks, spins, rolls, speed lost to scraping. What the player does stays.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

class ImpactAbsorber : public DriverPart {
public:
    using DriverPart::DriverPart;

    void AbsorbKnocks(float seconds);        // of a rival
    void AbsorbPoliceScrape(float seconds);  // police only get their speed back
    bool IsGuarding() const { return spinGuardTimer > 0; }
    void Forget() { last.reset(); }

private:
    struct Motion {
        Vector3 unpushed;  // the velocity without the driver's own pushes
        float yawRate = 0;
    };

    bool IsFastAndClearOfPlayer() const;
    Vector3 VelocityJump() const;  // since the last step, by other hands than the driver's
    void Remember(bool qualifies);
    void TakeKnock();
    void GiveBackScrape(float allowedDeceleration, float seconds);
    void GuardSpin(float seconds);
    bool IsTilted() const;
    void KeepFromRolling(float seconds);

    std::optional<Motion> last;                   // only of a step that qualified
    float spinGuardTimer = 0, antiRollTimer = 0;  // s
};

}  // namespace RaceAI
