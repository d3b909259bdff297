/*
 * Registers the fields of the race mode assets under their member names and works out how far a
 * road block row may be moved sideways. The fields hold raw values; the limits are applied later
 * by the getters in the header.
 */
#include "race/scene_scripts/race_mode_definitions.h"

#include "career/opponents/police_behavior_profile.h"

DESCRIBE_ENUM(RaceModeType, FreeRide, Skarvolt, Street, PoliceChase, Ambulance);
DESCRIBE(RaceRouteDefinition::RoutePoint) {
    FIELD(position);
    FIELD(eulerAngles);
}
DESCRIBE(RaceRouteDefinition) {
    FIELD(playerStart);
    FIELD(opponentStart);
    FIELD(finish);
    FIELD(trackLengthMeters);
    FIELD(opponentStartDistanceMeters);
}
DESCRIBE(RaceModeDefinition) {
    FIELD(modeType);
    FIELD(route).MayBeEmpty();
    FIELD(displayName);
}
DESCRIBE(FreeRideModeDefinition) {}
DESCRIBE(TimedModeDefinition) { FIELD(timeLimitSeconds); }
DESCRIBE(StreetRaceModeDefinition) {}
// Names just what this class adds; the time limit it inherits is described with
// TimedModeDefinition.
DESCRIBE(TimeTrialRaceModeDefinition) { FIELD(targetScore); }
DESCRIBE(RoadBlockGroupConfig) {
    FIELD(distanceOffset);
    FIELD(sideOffset);
    FIELD(prefabs);
    FIELD(spacing);
    FIELD(yRotationOffset);
}
DESCRIBE(PoliceChaseModeDefinition) {
    FIELD(bustedDuration);
    FIELD(drainRate);
    FIELD(perimeterDistance);
    FIELD(policeCarCount);
    FIELD(policeSpawnSpacing);
    FIELD(policeSpawnLaneWidth);
    FIELD(policeBehaviorProfiles);
    FIELD(ambushSpawnEnabled);
    FIELD(ambushTriggerLength);
    FIELD(ambushTriggerWidth);
    FIELD(ambushTriggerHeight);
    FIELD(roadBlockEnabled);
    FIELD(roadBlockMinDistance);
    FIELD(roadBlockMaxDistance);
    FIELD(roadHalfWidth);
    FIELD(roadBlockGroups);
    FIELD(roadBlockEvadeScore);
    FIELD(roadBlockEvadeMessage);
    FIELD(roadBlockTriggerOffset);
}
DESCRIBE(AmbulanceModeDefinition) {
    FIELD(timeLimitSeconds);
    FIELD(minRequiredSpeedKmh);
    FIELD(lowSpeedBpmPerSecond);
    FIELD(calmRateBpmPerSecond);
    FIELD(baseHeartRateBpm);
    FIELD(maxHeartRateBpm);
    FIELD(shockThresholdBpm);
    FIELD(crashBpmPerKmh);
    FIELD(minCrashBpmIncrease);
    FIELD(crashImpactCooldownSeconds);
}

float PoliceChaseModeDefinition::GetClampedSideOffset(const RoadBlockGroupConfig& group) const {
    // Distance from the middle of the row to its outermost thing: three things 5 m apart give 5 m.
    // An empty row would give -2.5, hence the floor of 0.
    const float halfSpan = std::max(0.f, static_cast<float>(group.prefabs.Count() - 1) * group.spacing / 2);
    // With a half width of 6 m, that row may move 1 m either way, so an offset of 3 becomes 1.
    // Four things reach 7.5 m, which leaves a limit of 0 and puts the row in the middle. Only
    // centres are counted, not the width of the things.
    const float limit = std::max(0.f, RoadHalfWidth() - halfSpan);
    return Clamp(group.sideOffset, -limit, limit);
}
