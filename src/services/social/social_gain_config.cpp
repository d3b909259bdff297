/*
 * Turns measurements of a run into the factors and ranks that the asset's tables define. A side
 * distance becomes a risk tier and that tier a multiplier, while speed, combo and total followers
 * are looked up on their own. The methods change no state, and combining the factors is left to
 * the caller.
 */
#include "services/social/social_gain_config.h"

using namespace Progression;

DESCRIBE_ENUM(NearMissRiskTier, Normal, Close, Insane);
DESCRIBE(SpeedTier) {
    FIELD(minKmh);
    FIELD(multiplier);
}
DESCRIBE(RankThreshold) {
    FIELD(rankName);
    FIELD(followerThreshold);
}
DESCRIBE(SocialGainConfigSO) {
    FIELD(baseNearMissFollowers);
    FIELD(closeSideDistanceRatio);
    FIELD(insaneSideDistanceRatio);
    FIELD(riskMultiplierNormal);
    FIELD(riskMultiplierClose);
    FIELD(riskMultiplierInsane);
    FIELD(closeNearMissSubscriberPercentChance);
    FIELD(insaneNearMissSubscriberPercentChance);
    FIELD(speedTiers);
    FIELD(comboMultiplierStep);
    FIELD(comboMultiplierCap);
    FIELD(viralComboMultiplierThreshold);
    FIELD(viralFollowerBonus);
    FIELD(viralSubscriberBonus);
    FIELD(rankThresholds);
}
DESCRIBE(PlayerSocialProfile) {
    FIELD(totalFollowers);
    FIELD(totalSubscribers);
    FIELD(currentRankId);
}
DESCRIBE(RunSocialResult) {
    FIELD(runFollowers);
    FIELD(runSubscribers);
    FIELD(nearMissCount);
    FIELD(viralMomentCount);
    FIELD(bestCombo);
    FIELD(topSpeedKmh);
}

NearMissRiskTier SocialGainConfigSO::GetRiskTier(float sideDistanceRatio) const {
    // The narrower limit is tested first, since a ratio below it is below the other too. By
    // default 0.25 is Insane, 0.4 Close and 0.6 Normal.
    if (sideDistanceRatio <= insaneSideDistanceRatio) return NearMissRiskTier::Insane;
    return sideDistanceRatio <= closeSideDistanceRatio ? NearMissRiskTier::Close : NearMissRiskTier::Normal;
}

float SocialGainConfigSO::GetRiskMultiplier(NearMissRiskTier tier) const {
    if (tier == NearMissRiskTier::Insane) return riskMultiplierInsane;
    return tier == NearMissRiskTier::Close ? riskMultiplierClose : riskMultiplierNormal;
}

float SocialGainConfigSO::GetSpeedMultiplier(float kmh) const {
    float multiplier = 1;
    // The last match wins, so tiers must stand in rising order of minKmh. At 230 the defaults pass
    // through 1 and 1.25 and end at 1.6; with no match the result is 1.
    for (const SpeedTier& tier : speedTiers)
        if (tier.minKmh <= kmh) multiplier = tier.multiplier;
    return multiplier;
}

float SocialGainConfigSO::GetComboMultiplier(int comboCount) const {
    // By default a combo of 10 gives 1.8, and one of 30 would give 3.4 but is held at 3.
    return std::min(1 + comboMultiplierStep * static_cast<float>(comboCount), comboMultiplierCap);
}

int SocialGainConfigSO::GetRankId(int64_t totalFollowers) const {
    // Searches from the top, so thresholds must rise: 12,000 followers give rank 2 by default.
    // Rank 0 needs no test and is also the answer for an empty list.
    for (int rank = rankThresholds.Count() - 1; rank > 0; --rank)
        if (rankThresholds[rank].followerThreshold <= totalFollowers) return rank;
    return 0;
}
