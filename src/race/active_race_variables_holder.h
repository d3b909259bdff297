#pragma once

#include "engine/assets/asset.h"

class Race_SO_Base;
class Track_SO;

// The race that the player has chosen, or drives.
class ActiveRaceVariablesHolder_SO : public DataAsset {
public:
    static const Ref<ActiveRaceVariablesHolder_SO>& Instance();

    Ref<Race_SO_Base> PlayedRace;
    Ref<Track_SO> trackSo;
    bool IsMultiPlayer = false;
};
