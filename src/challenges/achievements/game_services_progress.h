#pragma once

#include "foundation/save/saveable.h"

struct GameServicesCounters {
    int RaceWins = 0;
    int NearMissTotal = 0;
    double DraftSeconds = 0;
    int CleanRaceBonuses = 0;
    int TradingPaintTotal = 0;
    double DrivenKm = 0;
    int PoliceEscapes = 0;
    int UndamagedDeliveries = 0;
    int PerfectSpeedTraps = 0;    // races with every target hit
    int HardShoulderEscapes = 0;  // from police cars that joined late
    int WonModesMask = 0;         // a bit for each game mode
    double CareerEarnings = 0;
    int MaxNearMissInRace = 0;
    double MaxTopSpeedKmh = 0;
    int MaxComboMultiplier = 0;
    int BestNearMissInFinishedRace = 0;
    int64_t BestRiskScore = 0;
};

// What achievements and leaderboards count, since the beginning.
class GameServicesProgress_SO : public SaveableDatabaseRootOnly_Base, public GameServicesCounters {
public:
    void SetToDefaultValues() override;
    void MarkDirty() { isDirty = true; }
    void SaveIfDirty();

private:
    bool isDirty = false;
};
