#include "challenges/progress/game_events.h"

#include "challenges/definitions/vocabulary.h"

double RaceChallengeStats::GetStat(std::string_view stat) const {
    if (stat == ChallengeRaceStats::NearMiss) return NearMissCount;
    if (stat == ChallengeRaceStats::TradingPaint) return TradingPaintCount;
    if (stat == ChallengeRaceStats::DraftSeconds) return DraftSeconds;
    if (stat == ChallengeRaceStats::ComboMultiplier) return PeakComboMultiplier;
    if (stat == ChallengeRaceStats::TopSpeedKmh) return TopSpeedKmh;
    return 0;
}

bool RaceChallengeStats::Meets(std::string_view condition, bool won, double maxPatientBpm) const {
    using namespace ChallengeRaceConditions;
    if (condition == DeliverWithoutDamage) return won && DeliveryUndamaged;
    if (condition == WinWithCalmPatient) return won && PeakPatientBpm > 0 && PeakPatientBpm <= maxPatientBpm;
    if (condition == FinishWithoutBust) return ReachedFinish && !Busted;
    if (condition == EscapeEmergencyLanePolice) return EmergencyLanePoliceTriggered && ReachedFinish && !Busted;
    return condition == AllSpeedTrapTargets && AllSpeedTrapTargetsHit;
}
