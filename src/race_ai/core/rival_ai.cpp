#include "race_ai/core/rival_ai.h"

#include "race_ai/tuning/police_behavior_profile.h"

DESCRIBE_ENUM(Torvex_RivalAI::OpponentMode, Race, PoliceChase);
DESCRIBE(Torvex_RivalAI) {
    Field("tuning", &Torvex_RivalAI::tuning);
    Field("opponentMode", &Torvex_RivalAI::opponentMode);
    Field("policeBehaviorProfile", &Torvex_RivalAI::policeBehaviorProfile);
}

const List<Ref<Torvex_RivalAI>>& Torvex_RivalAI::RaceRivals() {
    [[clang::no_destroy]] static List<Ref<Torvex_RivalAI>> rivals;
    return rivals;
}

void Torvex_RivalAI::SetPoliceBehaviorProfile(Ref<PoliceBehaviorProfileSO> profile) { policeBehaviorProfile = std::move(profile); }
