// A way into any race without the menus, for tests and for the device file's script:
//
//     { "race": "ch1_career/3", "car": "wick", "level": 2 }      the third race of that series; it waits for the intro
//     { "race": "SpeedTrap" }                                    the catalogue's first race of that mode
//     { "race": "TimeTrial", "ghost": "run.ghost" }              against a run that the step "recordGhost" has written
//
// Nothing is paid, and nothing needs to be unlocked.
#pragma once

#include "engine/core/object.h"

class CarDatabase_SO;
class Race_SO_Base;

class RaceShortcut {
public:
    // Both throw std::out_of_range when there is none.
    static Ref<Race_SO_Base> FindRace(std::string_view name);
    // Without an id the first car of the race's class. The level, 0 to 5, is given to all its upgrade lines.
    static Ref<CarDatabase_SO> FindCar(const Race_SO_Base& race, std::string_view id = {}, std::optional<float> level = {});

    // Writes all that the race scene reads, with the rivals that the menus would give. The race may put its own car in.
    static void Choose(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& garageCar);
    static void RaceAgainstGhost(std::vector<uint8_t> run);  // after Choose: in a car like the player's, in place of the rivals
};
