/*
 * Tells whether a possible reward comes, and grants rewards so that one failure does not stop the
 * rest.
 */
#include "foundation/currency/reward.h"

#include "engine/core/log.h"
#include "engine/math/random.h"
#include "engine/members/describe.h"
#include "engine/text/format.h"

DESCRIBE(Reward_Base) { Property("RewardType", &Reward_Base::RewardType).Saved("l").AlwaysSaved(); }
DESCRIBE(PotentialReward) {
    FIELD(reward);
    FIELD(Probability);
    FIELD(IsClaimedBefore);
}

std::string Reward_Base::ToText() const { return Format("[Reward]:[RewardType:{0}]", RewardType()); }
// With a Probability of 25, a draw of 24.9 passes and 25 does not; a claimed reward uses up no
// draw.
bool PotentialReward::IsRewardReady() const { return !IsClaimedBefore && Random::Range(0.f, 100.f) < Probability; }

std::optional<List<Ref<Object>>> TryGiveReward(const Ref<Reward_Base>& reward, const AnalyticItemSource& source) {
    try {
        return reward->GiveReward(source);
    } catch (const std::exception& error) {
        LogError(Format("A reward of {0} cannot be given: {1}", source.Source, error.what()));
        // No value means failure, while an empty list still counts as granted.
        return {};
    }
}
