// The words of challenge definitions. They stand in content and in saves.
#pragma once

#include "engine/standard.h"

using ChallengeWords = std::span<const char* const>;

namespace ChallengeTypes {
// Content names its types by enum, and ResolveTypeId turns that into one of these ids. Registry
// lookup then goes by the exact text.
inline constexpr const char *RaceFinish = "race.finish", *RaceWin = "race.win", *RaceWinStreak = "race.win.streak",
                            *CurrencyEarn = "currency.earn", *CarUpgrade = "car.upgrade", *RaceStatTotal = "race.stat.total",
                            *RaceStatBest = "race.stat.best", *RaceCondition = "race.condition";
}

namespace ChallengeParameterKeys {
// A check against allowed keys reports an unknown one, so a misspelt key becomes an error there
// instead of a filter that has no effect.
inline constexpr const char *GameMode = "gameMode", *RaceCategory = "raceCategory", *CarId = "carId", *CarClass = "carClass",
                            *CurrencyType = "currencyType", *UpgradeType = "upgradeType", *Stat = "stat",
                            *Condition = "condition", *DeliverySubType = "deliverySubType", *MaxPatientBpm = "maxPatientBpm",
                            *TargetSource = "targetSource", *TargetRatio = "targetRatio";
}

namespace ChallengeRewardTypes {
// LocalCurrency covers both "CASH" and "GOLD", so the asset id is needed to tell them apart.
inline constexpr const char *LocalCurrency = "localCurrency", *SeasonXp = "seasonXp";
}

namespace ChallengeRewardSources {
inline constexpr const char* AnalyticsSource = "challenge";
}

namespace ChallengeTargetSources {
inline constexpr const char* BestCarTopSpeed = "bestCarTopSpeed";
// An array even for one word, so that it converts to ChallengeWords and can be passed as a list of
// choices.
inline constexpr const char* All[] = {BestCarTopSpeed};
}  // namespace ChallengeTargetSources

namespace ChallengeRaceStats {
inline constexpr const char *NearMiss = "nearMiss", *TradingPaint = "tradingPaint", *DraftSeconds = "draftSeconds",
                            *ComboMultiplier = "comboMultiplier", *TopSpeedKmh = "topSpeedKmh";
// Two races with 3 and 5 near misses make 8.
inline constexpr const char* Totals[] = {NearMiss, TradingPaint, DraftSeconds};  // they add up over races
// Adding these up would be meaningless: top speeds of 200 and 240 count as 240, not 440.
inline constexpr const char* Bests[] = {ComboMultiplier, TopSpeedKmh};           // the best single race counts
}  // namespace ChallengeRaceStats

namespace ChallengeRaceConditions {
inline constexpr const char *FinishWithoutBust = "finishWithoutBust", *EscapeEmergencyLanePolice = "escapeEmergencyLanePolice",
                            *AllSpeedTrapTargets = "allSpeedTrapTargets", *DeliverWithoutDamage = "deliverWithoutDamage",
                            *WinWithCalmPatient = "winWithCalmPatient";
// Kept by hand beside the constants. A condition added above but left out here would be refused by
// a check that takes this list as its choices.
inline constexpr const char* All[] = {FinishWithoutBust, EscapeEmergencyLanePolice, AllSpeedTrapTargets, DeliverWithoutDamage,
                                      WinWithCalmPatient};
}  // namespace ChallengeRaceConditions
