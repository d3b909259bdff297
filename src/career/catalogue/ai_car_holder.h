#pragma once

#include "career/progression/opponent_plan.h"
#include "engine/core/list.h"
#include "foundation/types/cars.h"

class Driver_SO;

// One car of a race, and who sits in it. In an authored race either may be left empty, to be filled before the start.
class AICarHolder : public Object {
public:
    Ref<Driver_SO> driver;
    Ref<CarDatabase_SO> carDatabase;
    ::CarPlayerType CarPlayerType = ::CarPlayerType::PLAYER;
    int SpawnIndex = 0;
    std::vector<uint8_t> GhostData;             // the recorded run of a ghost
    std::optional<OpponentSlotPlan> MatchPlan;  // when the matchmaker chose the car
};
