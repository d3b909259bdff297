// What happens in the game, as challenges hear of it. Modes, classes and the like stand by their names.
#pragma once

#include "engine/standard.h"

struct IChallengeGameEvent {
    virtual ~IChallengeGameEvent() = default;
    std::string EventId;  // of this one occurrence
};

struct RaceChallengeStats {
    int NearMissCount = 0, TradingPaintCount = 0, CleanRaceCount = 0;
    int PeakComboMultiplier = 0;
    double DraftSeconds = 0, TopSpeedKmh = 0, PeakPatientBpm = 0, RiskScore = 0, DrivenKm = 0;
    bool ReachedFinish = false, Busted = false;
    bool EmergencyLanePoliceTriggered = false;
    bool AllSpeedTrapTargetsHit = false;
    bool DeliveryUndamaged = false;

    double GetStat(std::string_view stat) const;  // of ChallengeRaceStats; 0 for another name
    bool Meets(std::string_view condition, bool won, double maxPatientBpm) const;
};

struct RaceFinishedChallengeEvent : IChallengeGameEvent {
    enum class Outcome { Lost, Won, Abandoned };
    Outcome outcome = Outcome::Lost;
    std::string GameModeId, RaceCategoryId, CarId, CarClassId;
    std::string DeliverySubTypeId;  // empty for other races
    RaceChallengeStats Stats;

    bool Won() const { return outcome == Outcome::Won; }
    bool Abandoned() const { return outcome == Outcome::Abandoned; }
};

struct CurrencyEarnedChallengeEvent : IChallengeGameEvent {
    std::string CurrencyTypeId;
    double Amount = 0;
};

struct CarUpgradedChallengeEvent : IChallengeGameEvent {
    std::string CarId, CarClassId, UpgradeTypeId;
};
