#pragma once

#include "foundation/holders/remote_config.h"

// How the wheel after a won race is set up from afar.
class GameOverRewardedRemoteData : public Object {
public:
    struct AngleMultiplierData {
        float multiplier = 0;  // of the cash
        int angle = 0;         // of the needle
    };
    int ShowSpinEachRaceCount = 0;  // won races from one wheel to the next; 0: there is none
    List<AngleMultiplierData> SpinData;
};
class RemoteConfig_GameOverRewardedRemoteData_SO : public RemoteConfig_Class_SO<GameOverRewardedRemoteData> {};
