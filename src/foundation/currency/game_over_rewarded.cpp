/*
 * Describes the wheel's settings by member name, so that they can be filled from remote
 * configuration.
 */
#include "foundation/currency/game_over_rewarded.h"

DESCRIBE(GameOverRewardedRemoteData::AngleMultiplierData) {
    FIELD(multiplier);
    FIELD(angle);
}
DESCRIBE(GameOverRewardedRemoteData) {
    FIELD(ShowSpinEachRaceCount);
    FIELD(SpinData).ReplaceOnRead();
}
DESCRIBE(RemoteConfig_GameOverRewardedRemoteData_SO) { Base<RemoteConfig_Class_SO<GameOverRewardedRemoteData>>(); }
