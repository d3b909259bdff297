#include "race_ai/driving/speed_limits.h"

#include "career/opponents/rival_common_settings.h"
#include "career/opponents/rival_difficulty.h"

namespace RaceAI {

float FollowingLimitKmh(float gap, const FollowZones& zones, float desiredKmh, float leaderKmh, float bufferKmh, float floorKmh) {
    const float justUnder = std::max(0.f, leaderKmh - bufferKmh);
    if (gap <= zones.emergency) return Remap(gap, zones.minimum, zones.emergency, floorKmh, justUnder);
    if (gap <= zones.target) return Remap(gap, zones.emergency, zones.target, justUnder, leaderKmh);
    if (gap <= zones.start) return Remap(gap, zones.target, zones.start, leaderKmh, desiredKmh);
    return kNoLimit;
}

float StoppingLimitKmh(float room, float leaderKmh, float deceleration) {
    return leaderKmh + std::sqrt(2 * deceleration * std::max(0.f, room)) * kKmhPerMps;
}

float CorneringSpeed(float angle, float length, float lateralAcceleration) {
    constexpr float kTightestRadius = 5;  // m
    return angle < 0.001f ? kNoLimit : std::sqrt(lateralAcceleration * std::max(kTightestRadius, length / angle));
}

float RubberBandedKmh(float speedKmh, float playerLead, float strength, const RivalTuning& tuning) {
    const float pull = InverseLerp(tuning.rubberBandCatchUpStartDistance, tuning.rubberBandCatchUpFullDistance, playerLead);
    return (speedKmh + tuning.rubberBandCatchUpSpeedBonusKmh * strength * pull) *
           Lerp(1, tuning.rubberBandCatchUpMaxSpeedMultiplier, pull);
}

float RivalDesiredKmh(float topKmh, float playerLead, const RivalDifficultyRow& row, const RivalCommonSettings& common,
                      const RivalTuning& tuning) {
    const float ownLead = -playerLead, from = common.leadSlowdownStartDistance;
    if (ownLead <= from || row.leadSlowdownKmh <= 0) return RubberBandedKmh(topKmh, playerLead, row.catchUp, tuning);
    const float slowed = topKmh - row.leadSlowdownKmh * InverseLerp(from, common.leadSlowdownFullDistance, ownLead);
    if (common.raceLeadCapAbsoluteKmh <= 0) return slowed;
    return std::min(slowed, Remap(ownLead, from, common.raceLeadCapFarDistance, topKmh, common.raceLeadCapAbsoluteKmh));
}

}  // namespace RaceAI
