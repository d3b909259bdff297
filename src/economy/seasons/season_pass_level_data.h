#pragma once

#include "engine/core/ordered_map.h"
#include "engine/text/date_time.h"
#include "foundation/save/saveable.h"
#include "foundation/save/variables.h"
#include "foundation/types/economy.h"

class SeasonPassData;
class SeasonPassHolder_SO;

// How far the player is in the season. Who changes it saves the store's variables.
class SeasonPassLevelData : public Object, public ISetToDefaultValues {
public:
    Ref<SeasonPassHolder_SO> seasonPassHolder;

    List<std::string> challengeXpTransactions;            // that have been counted
    Ref<IntVariable> currentLevel = New<IntVariable>();   // levels reached
    Ref<FloatVariable> currentXP = New<FloatVariable>();  // towards the next
    DateTime SeasonPassIntroPopupShowTime;
    SeasonPassPremiumState premiumState = SeasonPassPremiumState::None;
    std::string lastSeasonPassID;  // to which all this belongs
    List<bool> normalClaimed;      // by level
    List<bool> extraClaimed;       // by level, and one more for the rewards that come with the pass
    int RaceCountOnLaunch = 0;     // finished races when he first saw the season
    int DayOnLaunch = 0;           // of the season, then

    // By id: the progress in other seasons, which come back when the clock was wrong.
    OrderedMap<std::string, Ref<SeasonPassLevelData>> LeftSeasons;

    bool IsPremiumState() const { return premiumState != SeasonPassPremiumState::None; }
    void SetPremiumState(SeasonPassPremiumState state);  // tells the hub of a pass

    int MaxLevel() const { return normalClaimed.Count(); }
    bool HasNextLevel() const { return currentLevel->Value < MaxLevel(); }
    static float GetXPForLevel(int level);  // that it takes to leave it
    float XpForNextLevel() const { return GetXPForLevel(currentLevel->Value); }
    void AddXP(float xp);                                                // at the last level and outside a season it is lost
    bool TryAddChallengeXP(const std::string& transactionId, float xp);  // false: it was counted before

    bool SetSeasonPass(const Ref<SeasonPassData>& season);                     // true: it is new to the player
    double GetLevelUnlockPriceForLevel(int level, float completedRatio) const;  // gold

    void SetToDefaultValues() override;

private:
    void TakeOver(const SeasonPassLevelData& progress);  // without the seasons that were left
    void LogLevelSpeed() const;
};
