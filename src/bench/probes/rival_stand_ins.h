// Copies of the player's car that stand round it: what rivals cost the picture.
#pragma once

#include "engine/core.h"

class RivalStandIns {
public:
    static std::string Spawn(int count);  // answers the line for the log
    static void Despawn();
};
