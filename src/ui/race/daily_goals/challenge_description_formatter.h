// A challenge in the player's words. Where his language has no text for it, it is told in English.
#pragma once

#include "engine/standard.h"

struct ChallengeViewData;

class ChallengeDescriptionFormatter {
public:
    static std::string GetDescription(const ChallengeViewData& challenge);  // of an unknown kind: its id
    static std::string GetProgress(const ChallengeViewData& challenge);     // "3/5"
    static bool IsSpeedStat(const ChallengeViewData& challenge);
};
