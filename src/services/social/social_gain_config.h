// The player as a driver who streams: what risky driving would be worth in followers and subscribers. What races really pay
// stands in career/progression/social_rewards.h.
#pragma once

#include "engine/assets/asset.h"

namespace Progression {

enum class NearMissRiskTier { Normal, Close, Insane };

struct SpeedTier {
    float minKmh = 0;
    float multiplier = 0;
};

struct RankThreshold {
    std::string rankName;
    int64_t followerThreshold = 0;
};

class SocialGainConfigSO : public DataAsset {
public:
    float baseNearMissFollowers = 10;
    float closeSideDistanceRatio = 0.55f, insaneSideDistanceRatio = 0.25f;  // 0 to 1: at or below it
    float riskMultiplierNormal = 1, riskMultiplierClose = 1.75f, riskMultiplierInsane = 3;
    int closeNearMissSubscriberPercentChance = 5, insaneNearMissSubscriberPercentChance = 20;
    List<SpeedTier> speedTiers{{0, 1}, {150, 1.25f}, {220, 1.6f}, {280, 2}};
    float comboMultiplierStep = 0.08f, comboMultiplierCap = 3;
    int viralComboMultiplierThreshold = 8;  // the combo of a viral moment
    int viralFollowerBonus = 500, viralSubscriberBonus = 10;
    List<RankThreshold> rankThresholds{{"Street Rookie", 0},     {"Local Driver", 1'000},      {"Rising Racer", 10'000},
                                       {"Viral Driver", 50'000}, {"Internet Legend", 200'000}, {"Highway Icon", 1'000'000}};

    NearMissRiskTier GetRiskTier(float sideDistanceRatio) const;
    float GetRiskMultiplier(NearMissRiskTier tier) const;
    float GetSpeedMultiplier(float kmh) const;  // of the last tier that is reached
    float GetComboMultiplier(int comboCount) const;
    int GetRankId(int64_t totalFollowers) const;  // the last rank that is reached
};

struct PlayerSocialProfile {
    int64_t totalFollowers = 0, totalSubscribers = 0;
    int currentRankId = 0;
};

struct RunSocialResult {
    int runFollowers = 0, runSubscribers = 0;
    int nearMissCount = 0, viralMomentCount = 0, bestCombo = 0;
    float topSpeedKmh = 0;
};

}  // namespace Progression
