#include "foundation/currency/game_over_rewarded.h"

DESCRIBE(GameOverRewardedRemoteData::AngleMultiplierData) {
    Field("multiplier", &GameOverRewardedRemoteData::AngleMultiplierData::multiplier);
    Field("angle", &GameOverRewardedRemoteData::AngleMultiplierData::angle);
}
DESCRIBE(GameOverRewardedRemoteData) {
    Field("ShowSpinEachRaceCount", &GameOverRewardedRemoteData::ShowSpinEachRaceCount);
    Field("SpinData", &GameOverRewardedRemoteData::SpinData).ReplaceOnRead();
}
DESCRIBE(RemoteConfig_GameOverRewardedRemoteData_SO) { Base<RemoteConfig_Class_SO<GameOverRewardedRemoteData>>(); }
