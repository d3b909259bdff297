/*
 * Registers the fields of the track data by name and counts the curb slopes that lie within a
 * range.
 */
#include "career/track.h"

DESCRIBE(StraightWayData) {
    FIELD(Start);
    FIELD(End);
    FIELD(length);
}
DESCRIBE(CurbData) {
    FIELD(DriftZoneCount);
    FIELD(TotalCurbLength);
    FIELD(CurbSlopeList);
}
DESCRIBE(Track_SO) {
    FIELD(additiveSceneName);
    FIELD(sceneName);
    FIELD(additiveScene);
    FIELD(isNightTrack);
    FIELD(roadPathLength);
    FIELD(playerSpawnIndex);
    FIELD(carSnapshotPositionIndex);
    FIELD(blurryBackgroundPositionIndex);
    FIELD(AirTimeRampGroupCount);
    FIELD(AirTimeRampIndexes);
    FIELD(TimeTrialTrackBasedDifficultyMultiplier);
    FIELD(CalculatedLength);
    FIELD(StraightWayLength);
    FIELD(LongestStraightWayLength);
    FIELD(StraightWays);
    FIELD(TrackCurbData);
    FIELD(StartCPIndex);
    FIELD(FinishCPIndex);
    FIELD(isCollideWithRampList);
    FIELD(aiRoute);
    FIELD(sendCarCrashData);
}

// Slopes are compared as floats, so between 10 and 20 a slope of 10.5 counts, while 10 and 20
// themselves do not. Neighbouring ranges such as 0 to 10 and 10 to 20 therefore both miss a slope
// of exactly 10, and equal or reversed bounds give 0.
int CurbData::GetCurbCountBetweenTwoValue(int minValue, int maxValue) const {
    const auto between = [&](float slope) {
        return static_cast<float>(minValue) < slope && slope < static_cast<float>(maxValue);
    };
    return static_cast<int>(std::ranges::count_if(CurbSlopeList, between));
}
