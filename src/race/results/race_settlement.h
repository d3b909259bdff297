// What the played race pays, and what it changes in the player's progress.
#pragma once

#include "engine/standard.h"

class RaceSettlement {
public:
    static constexpr float kExperiencePerCash = 0.5f;
    static constexpr float kExtraCashFactor = 1.15f;  // for those who have bought it

    static void GrantExperience();
    // Stars, cash, subscribers, followers, counts and streaks; then it saves. The objectives must have their final states.
    static void DealWithRaceCategory();
};
