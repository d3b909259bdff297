#pragma once

class ImpactFxSettings_SO;

enum class ExhaustPopKind { None, Upshift, Lift };

// Tells when an exhaust pops: on changing up, and when the driver lifts off at a high engine speed.
class ExhaustTrigger {
public:
    struct Driving {
        int gear = 0;
        float throttle = 0;
        float rpm01 = 0;  // share of the highest engine speed
        float speedKmh = 0;
    };

    // Once a frame. The rolls are chance, 0 to 1.
    ExhaustPopKind Step(const ImpactFxSettings_SO& settings, double now, const Driving& driving, float chanceRoll,
                        float cooldownRoll);
    void Reset() { *this = {}; }
    double NextAllowedTime() const { return nextTime; }

private:
    bool LiftsOff(const ImpactFxSettings_SO& settings, const Driving& driving);

    bool started = false;
    int lastGear = 0;
    bool armed = false;  // a lift-off would count now
    double nextTime = 0;
};
