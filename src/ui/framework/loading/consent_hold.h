// Lets a loading screen wait, with the game stopped, while the player is asked about privacy.
#pragma once

#include "engine/routines/routine.h"

class ConsentHold {
public:
    static bool IsPending();
    bool HoldsHeavyStep() const;  // what would make the question stutter
    bool HoldsReady() const;

    Routine While(bool (ConsentHold::*holds)() const);  // ends at once when it does not hold
    void Unfreeze();
    static void End();  // no loading screen waits any more

private:
    void Freeze();
    void Tick(float seconds);

    float heldSeconds = 0;
    float uncoveredSeconds = 0;  // of those, while no question covered the game
    bool sceneFrozen = false;
    float timeScaleWas = 1;
    int frameIntervalWas = 1;
};
