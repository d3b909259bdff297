#pragma once

#include "foundation/types/races.h"

// The base of the rows of tables that have one for each game mode.
struct GameModeTypeElementHolder {
    GameMode gameMode = GameMode::StandardStreetRace;
};
