#pragma once

#include "career/catalogue/race_types.h"
#include "engine/core/list.h"

// What every race of a game mode has in common.
struct GameModeInfo {
    ::RaceType RaceType = ::RaceType::STREET;
    List<ObjectiveType> ObjectiveTypes;
    int AICount = 0;

    static const GameModeInfo& GetInfo(GameMode gameMode);  // throws std::out_of_range for what is no game mode
};
