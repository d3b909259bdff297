#pragma once

#include "foundation/types/economy.h"

class ActiveRaceVariablesHolder_SO;
class GlobalVariablesHolder_SO;
class RaceCategoryListHolder_SO;
class Race_SO_Base;

// What the played race pays, and what it changes in the player's progress. Nothing in a test race.
class RaceSettlement {
public:
    static constexpr float kExperiencePerCash = 0.5f;
    static constexpr float kExtraCashFactor = 1.15f;  // for those who have bought it

    explicit RaceSettlement(bool isWin);

    void GrantExperience() const;
    void DealWithRaceCategory();  // stars, cash, subscribers, followers, counts and streaks; then it saves

private:
    float SeriesCash() const;
    void ClearResult() const;
    float DealWithInGameBonuses() const;
    void CountRace() const;
    void Pay(LocalCurrencyType currency, double amount, const char* source) const;
    void MoveOnInSeries() const;
    void CountStreaks() const;
    void Save() const;

    ActiveRaceVariablesHolder_SO& variables;
    GlobalVariablesHolder_SO& player;
    const Ref<RaceCategoryListHolder_SO> series;
    const Ref<Race_SO_Base> race;
    const bool isWin;
};
