#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/races.h"

class Race_SO_Base;

// What a difficulty means in vehicle points.
class OpponentDifficultySettings_SO : public DataAsset {
public:
    static constexpr const char* ResourcesName = "Opponent Difficulty Settings";
    static constexpr int MaxDifficulty = 4;
    static const Ref<OpponentDifficultySettings_SO>& Instance();

    List<float> vehiclePointRatios{0.85f, 0.95f, 1.03f, 1.1f, 1.2f};  // the rival's to the player's, at difficulty 0 to 4
    float reachTolerance = 0.02f;                                     // by so much a car may miss its target
    float difficultyStepBetweenOpponents = 0.3f;
    bool allowSubstitution = true;

    // What the graphics benchmark drives
    Ref<Race_SO_Base> debugTestRace, debugPoliceTestRace, debugSpeedTrapTestRace;
    List<Ref<Race_SO_Base>> debugGameModeTestRaces;

    float GetVehiclePointRatio(float difficulty) const;
    float GetDifficulty(float vehiclePointRatio) const;
    static Difficulty GetDifficultyBand(float difficulty);
    void OnLoaded() override;  // logs what is wrong with the ratios
};
