#pragma once

// Drives the player's car in every race, through the pad, for plays, tests and measurements.
class ScriptedDriver {
public:
    static constexpr int kOrder = -800;  // within the frame's input
    static void TakeWheel(bool on);
};
