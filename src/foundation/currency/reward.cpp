#include "foundation/currency/reward.h"

#include "engine/math/random.h"
#include "engine/members/describe.h"
#include "engine/text/format.h"

DESCRIBE(Reward_Base) { Property("RewardType", &Reward_Base::RewardType).Saved("l").AlwaysSaved(); }
DESCRIBE(PotentialReward) {
    Field("reward", &PotentialReward::reward);
    Field("Probability", &PotentialReward::Probability);
    Field("IsClaimedBefore", &PotentialReward::IsClaimedBefore);
}

std::string Reward_Base::ToText() const { return Format("[Reward]:[RewardType:{0}]", RewardType()); }
bool PotentialReward::IsRewardReady() const { return !IsClaimedBefore && Random::Range(0.f, 100.f) < Probability; }
