// The formulas behind the target speed.
#pragma once

#include "race_ai/core/driver_part.h"

struct RivalCommonSettings;
struct RivalDifficultyRow;

namespace RaceAI {

// The distances behind a leader, in m from bumper to bumper.
struct FollowZones {
    float minimum = 0, emergency = 0, target = 0, start = 0;
};

// From the desired speed at the start of following down to the leader's at the target, and on to `floorKmh` at the minimum.
float FollowingLimitKmh(float gap, const FollowZones& zones, float desiredKmh, float leaderKmh, float bufferKmh, float floorKmh);
// From which a car can still brake down to the leader's speed within `room`.
float StoppingLimitKmh(float room, float leaderKmh, float deceleration);
// In a bend that turns by so many radians over a length.
float CorneringSpeed(float angle, float length, float lateralAcceleration);

// Raises a speed for a car that has fallen behind the player. `playerLead` is negative when he is the one behind.
float RubberBandedKmh(float speedKmh, float playerLead, float strength, const RivalTuning& tuning);
// What a rival aims at to keep the race close: more when he is behind, less when he is far ahead.
float RivalDesiredKmh(float topKmh, float playerLead, const RivalDifficultyRow& row, const RivalCommonSettings& common,
                      const RivalTuning& tuning);

}  // namespace RaceAI
