#pragma once

#include "engine/objects/scene_object.h"

// Where a car's driver sits.
class DriverSeat : public Component {
public:
    bool noDriver = false;  // the car shows none
    float maxStretch = -1;  // m that his arms may stretch; below 0: as the character says
};
