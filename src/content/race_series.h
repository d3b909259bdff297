// Races, and the series that they stand in.
#pragma once

#include "foundation/save/saveable.h"

class PotentialReward;

enum class RaceCategory {
    FastBuck,
    Career,
    DareYou,
    ClickBait,
    SkillMoves,
    Daily_Car_Delivery,
    Sponsored_Race,
    Daily_Event,
    Pooled_Event,
    Weekly_Event,
    MultiplayerRacePrivate,
    NewCar_Event,
    MultiplayerRaceQuickMatch,
    MultiplayerRaceRanked,
    CustomWeekly_Event,
    CustomStandard_Event,
    NightMap_Event,
    LoanCar_Event,
    FreeRide
};

class Race_SO_Base : public DataAsset, public ISaveable, public IDefaultValueCheckForSave, public ISetToDefaultValues {
public:
    int raceIndex = 0;        // in its series
    bool isStatic = false;    // authored
    int RacePlayCount = 0;    // finished ones
    int EarnedStarsMask = 0;  // bit 0: the main star

    List<Ref<PotentialReward>> rewards;

    std::string ID() const override { return std::to_string(raceIndex); }
    bool IsDynamic() const override { return !isStatic; }
    bool IsDefault() const override { return RacePlayCount == 0 && EarnedStarsMask == 0; }
    void SetToDefaultValues() override { RacePlayCount = EarnedStarsMask = 0; }
};
class Race_SO : public Race_SO_Base {};

class RaceCategoryListHolder_SO : public SaveableDataAsset {
public:
    ::RaceCategory raceCategory = ::RaceCategory::FastBuck;
    bool IsUnlocked = false;
    List<Ref<Race_SO_Base>> raceSOList;
    int activeRaceIndex = 0;  // the next one to play: so many are won
    int raceFinishCount = 0, racePlayCount = 0;
    int lastPlayedIndex = -1;  // -1: none

    int GetProgressCursorIndex() const { return activeRaceIndex; }
    int RaceCount() const { return raceSOList.Count(); }
    bool IsDefault() const override { return !IsUnlocked; }
    void SetToDefaultValues() override;
};
