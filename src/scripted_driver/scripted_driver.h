#pragma once

// Drives the player's car in every race, through the pad, for plays, tests and measurements.
class ScriptedDriver {
public:
    static void TakeWheel(bool on);
};
