#pragma once

// Drives the player's car in every race, through the pad, for plays, tests and measurements.
class ScriptedDriver {
public:
    static constexpr int kOrder = -800;  // within the frame's input
    enum class Temper {
        AsTheRaceAsks,  // he seeks near misses where they win the race
        Careful,        // he never does
    };
    static void TakeWheel(bool on, Temper temper = Temper::AsTheRaceAsks);
};
