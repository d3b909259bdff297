/*
 * Gives each lifetime counter its short key in the save, and writes the object only after
 * MarkDirty was called.
 */
#include "challenges/achievements/game_services_progress.h"

DESCRIBE(GameServicesCounters) {
    FIELD(RaceWins).Saved("w");
    FIELD(NearMissTotal).Saved("nm");
    FIELD(DraftSeconds).Saved("dr");
    FIELD(CleanRaceBonuses).Saved("cr");
    FIELD(TradingPaintTotal).Saved("tp");
    FIELD(DrivenKm).Saved("km");
    FIELD(PoliceEscapes).Saved("pe");
    FIELD(UndamagedDeliveries).Saved("ud");
    FIELD(PerfectSpeedTraps).Saved("st");
    FIELD(HardShoulderEscapes).Saved("hs");
    FIELD(WonModesMask).Saved("wm");
    FIELD(CareerEarnings).Saved("ce");
    FIELD(MaxNearMissInRace).Saved("mnm");
    FIELD(MaxTopSpeedKmh).Saved("mts");
    FIELD(MaxComboMultiplier).Saved("mc");
    FIELD(BestNearMissInFinishedRace).Saved("bnm");
    FIELD(BestRiskScore).Saved("brs");
}
DESCRIBE(GameServicesProgress_SO) {}

void GameServicesProgress_SO::SetToDefaultValues() {
    // Assigns only the counters' part of the object, so the saveable base class is left as it is.
    static_cast<GameServicesCounters&>(*this) = {};
    isDirty = false;
}

void GameServicesProgress_SO::SaveIfDirty() {
    // The flag falls before the save, so a mark made while SaveInstant runs is kept for the next
    // call.
    if (std::exchange(isDirty, false)) SaveInstant();
}
