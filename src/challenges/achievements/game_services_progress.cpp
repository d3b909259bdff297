#include "challenges/achievements/game_services_progress.h"

DESCRIBE(GameServicesCounters) {
    Field("RaceWins", &GameServicesCounters::RaceWins).Saved("w");
    Field("NearMissTotal", &GameServicesCounters::NearMissTotal).Saved("nm");
    Field("DraftSeconds", &GameServicesCounters::DraftSeconds).Saved("dr");
    Field("CleanRaceBonuses", &GameServicesCounters::CleanRaceBonuses).Saved("cr");
    Field("TradingPaintTotal", &GameServicesCounters::TradingPaintTotal).Saved("tp");
    Field("DrivenKm", &GameServicesCounters::DrivenKm).Saved("km");
    Field("PoliceEscapes", &GameServicesCounters::PoliceEscapes).Saved("pe");
    Field("UndamagedDeliveries", &GameServicesCounters::UndamagedDeliveries).Saved("ud");
    Field("PerfectSpeedTraps", &GameServicesCounters::PerfectSpeedTraps).Saved("st");
    Field("HardShoulderEscapes", &GameServicesCounters::HardShoulderEscapes).Saved("hs");
    Field("WonModesMask", &GameServicesCounters::WonModesMask).Saved("wm");
    Field("CareerEarnings", &GameServicesCounters::CareerEarnings).Saved("ce");
    Field("MaxNearMissInRace", &GameServicesCounters::MaxNearMissInRace).Saved("mnm");
    Field("MaxTopSpeedKmh", &GameServicesCounters::MaxTopSpeedKmh).Saved("mts");
    Field("MaxComboMultiplier", &GameServicesCounters::MaxComboMultiplier).Saved("mc");
    Field("BestNearMissInFinishedRace", &GameServicesCounters::BestNearMissInFinishedRace).Saved("bnm");
    Field("BestRiskScore", &GameServicesCounters::BestRiskScore).Saved("brs");
}
DESCRIBE(GameServicesProgress_SO) {}

void GameServicesProgress_SO::SetToDefaultValues() {
    static_cast<GameServicesCounters&>(*this) = {};
    isDirty = false;
}

void GameServicesProgress_SO::SaveIfDirty() {
    if (std::exchange(isDirty, false)) SaveInstant();
}
