// A police car that is after the player does not slow for traffic: it knocks it aside, and passes through it for a moment.
#pragma once

#include "race_ai/core/driver_part.h"

class TrafficCar;

namespace RaceAI {

class PolicePlow : public DriverPart {
public:
    using DriverPart::DriverPart;

    bool active = false;  // as of the last step

    void Tick(float seconds);
    bool IsPlowing() const;
    bool IsAbsorbing() const { return absorbTimer > 0; }  // speed that it loses now comes back
    void Knock(TrafficCar& car);
    void EndAllPasses() { EndPassesUntil(std::numeric_limits<double>::infinity()); }

private:
    struct Pass {
        Ref<TrafficCar> car;
        double until = 0;
    };

    void KnockWhatIsAboutToBeHit(float seconds);
    void EndPassesUntil(double time);

    std::vector<Pass> passes;
    float absorbTimer = 0;  // s
};

}  // namespace RaceAI
