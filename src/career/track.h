#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/app.h"

struct StraightWayData {
    int Start = 0, End = 0;  // checkpoints
    float length = 0;        // m
};

struct CurbData {
    int DriftZoneCount = 0;
    float TotalCurbLength = 0;  // m
    List<float> CurbSlopeList;

    int GetCurbCountBetweenTwoValue(int minValue, int maxValue) const;  // both bounds are left out
};

// One stretch of road from a grid to a finish.
class Track_SO : public DataAsset {
public:
    std::string additiveSceneName;                    // as reports call it
    SceneNames sceneName = SceneNames::LasVegas_Day;  // in which it lies
    std::string additiveScene;                        // address of the template with road, grid, checkpoints and finish
    bool isNightTrack = false;
    float roadPathLength = 0;  // m
    int playerSpawnIndex = 0;  // among the slots that the track offers the player
    int carSnapshotPositionIndex = 0;
    int blurryBackgroundPositionIndex = 0;
    int AirTimeRampGroupCount = 0;
    List<int> AirTimeRampIndexes;
    float TimeTrialTrackBasedDifficultyMultiplier = 1;
    float CalculatedLength = 0;                                 // m from StartCPIndex to FinishCPIndex
    float StraightWayLength = 0, LongestStraightWayLength = 0;  // m
    List<StraightWayData> StraightWays;
    CurbData TrackCurbData;
    int StartCPIndex = 0, FinishCPIndex = 0;  // checkpoints at which the clock starts and the race ends
    List<bool> isCollideWithRampList;         // for each checkpoint: it touches a ramp
    List<Vector2> aiRoute;                    // x and z of the player's slot, of each checkpoint and of the finish
    bool sendCarCrashData = false;
};
