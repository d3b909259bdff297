#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/races.h"

// The gears that cars can have in a kind of race.
class GearAndRatiosHolder : public DataAsset {
public:
    RaceType raceType = RaceType::STREET;
    OrderedMap<int, List<float>> gearAndRatios;  // by the number of the set
    const OrderedMap<int, List<float>>& GearAndRatiosDict() const { return gearAndRatios; }
};
