#include "challenges/game/event_bridge.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "cars/catalogue/car_database.h"
#include "challenges/definitions/vocabulary.h"
#include "challenges/progress/runtime.h"
#include "engine/app/loop.h"
#include "engine/storage/encoding.h"
#include "foundation/events/hubs.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/delivery_objective.h"
#include "race/objectives/objectives.h"
#include "race/scoring/in_race_bonus_controller_base.h"
#include "race/scoring/risk_score_controller.h"
#include "race/telemetry/race_run_recorder.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

constexpr float kDraftTick = 0.2f;  // s of drafting for each award

std::string NewEventId(const char* prefix) { return Format("{0}:{1}", prefix, RandomId()); }

Ref<ActiveCarDravikVariablesHolder_SO> PlayerVariables() {
    const Ref<ReferenceManager_RacingSystem> scene = ReferenceManager_RacingSystem::Instance();
    return scene ? scene->playerActiveCarDravikValuesHolder : nullptr;
}

bool IsEarned(const AnalyticItemSource& source) {
    const bool byChallenge = source.AnalyticItemSourceSubCategory == ChallengeRewardSources::AnalyticsSource ||
                             source.Source == ChallengeRewardSources::AnalyticsSource;
    return !byChallenge && source.AnalyticItemSourceCategory != AnalyticItemSourceCategory::store_item &&
           source.AnalyticItemSourceCategory != AnalyticItemSourceCategory::offer;
}

}  // namespace

void ChallengeEventBridge::Enable() {
    subscriptions.Clear();
    subscriptions.Add(RaceHub::OnRaceStarted, [this] { OnRaceStarted(); });
    subscriptions.Add(RaceHub::OnRaceResultSet, [this] { ReportRace(false); });
    const auto abandon = [this] {
        if (race) ReportRace(true);
    };
    subscriptions.Add(RaceHub::OnQuitRace, abandon);
    subscriptions.Add(Loop::OnQuit, abandon);
    subscriptions.Add(RaceHub::OnSpeedTrapGatePassed,
                      [this](int index, float speed, float target, float) { OnSpeedTrapGatePassed(index, speed, target); });
    subscriptions.Add(InGameHub::OnInRaceBonusAwarded, [this](Ref<InRaceBonusController_Base> bonus, int) {
        if (bonus) OnBonusAwarded(bonus->BonusType());
    });
    subscriptions.Add(InGameHub::OnRiskScoreComboHit,
                      [this](InGameBonusType, int, bool drivesCombo) { OnComboHit(drivesCombo); });
    subscriptions.Add(InGameHub::OnPlayerCaptureCompleted, [this] { OnBusted(); });
    subscriptions.Add(InGameHub::OnPlayerBustedByPolice, [this] { OnBusted(); });
    subscriptions.Add(CarHub::OnLatePoliceCarSpawned, [this](Ref<IDravikProxy>) {
        if (race) race->stats.EmergencyLanePoliceTriggered = true;
    });
    subscriptions.Add(CommonHub::OnCurrencyEarn, [this](LocalCurrencyType type, double amount, AnalyticItemSource source) {
        OnCurrencyEarn(type, amount, source);
    });
    subscriptions.Add(CarHub::OnCarUpgraded, [this](Ref<CarDatabase_SO> car, CarUpgradeType type) { OnCarUpgraded(car, type); });
}

void ChallengeEventBridge::Disable() {
    subscriptions.Clear();
    race.reset();
}

// --- along the way ---

void ChallengeEventBridge::OnRaceStarted() {
    if (race) ReportRace(true);
    race = RunningRace{NewEventId("race")};
    if (const auto player = PlayerVariables()) player->ResetRaceTopSpeed();
}

void ChallengeEventBridge::OnSpeedTrapGatePassed(int index, float speedKmh, float targetKmh) {
    if (!race) return;
    if (speedKmh >= targetKmh && index == race->speedTrapNextIndex) ++race->speedTrapTargetsHit;
    race->speedTrapNextIndex = std::max(race->speedTrapNextIndex, index + 1);
}

void ChallengeEventBridge::OnBonusAwarded(InGameBonusType type) {
    if (!race) return;
    race->stats.CleanRaceCount += type == InGameBonusType::CleanRace;
    race->stats.NearMissCount += type == InGameBonusType::NearMiss;
    race->stats.TradingPaintCount += type == InGameBonusType::TradingPaint;
    race->draftTicks += type == InGameBonusType::Drafting;
}

void ChallengeEventBridge::OnComboHit(bool drivesCombo) {
    if (const Ref<RiskScoreController> score = RiskScoreController::Instance(); race && drivesCombo && score)
        race->stats.PeakComboMultiplier = std::max(race->stats.PeakComboMultiplier, score->CurrentMultiplier());
}

void ChallengeEventBridge::OnBusted() {
    if (const auto player = PlayerVariables(); race && player && !player->isRaceOverForThisCar->Value) race->stats.Busted = true;
}

// --- at the end ---

RaceChallengeStats ChallengeEventBridge::StatsOf(const RunningRace& counted, const ReferenceManager_RacingSystem& scene,
                                                 bool abandoned) {
    const Race_SO_Base& played = *scene.activeRaceVariablesHolder->PlayedRace;
    const Ref<ActiveCarDravikVariablesHolder_SO>& player = scene.playerActiveCarDravikValuesHolder;
    const Ref<DeliveryObjective> delivery = played.GetObjectiveByType<DeliveryObjective>();
    const Ref<SpeedTrapObjective> traps = played.GetObjectiveByType<SpeedTrapObjective>();
    const Ref<RiskScoreController> score = RiskScoreController::Instance();
    const bool timeRanOut = scene.raceTimeManager && scene.raceTimeManager->IsTimeEnded;
    const bool endedOnTheWay = std::ranges::any_of(
        played.Objectives(), [](const auto& objective) { return objective->IsTerminallyFailed && objective->EndsRaceOnFail(); });

    RaceChallengeStats stats = counted.stats;
    stats.ReachedFinish = !abandoned && player && player->raceFinishTime->Value > 0 && !timeRanOut && !endedOnTheWay;
    stats.Busted |= scene.activeRaceVariablesHolder->EndedByPoliceBust;
    stats.AllSpeedTrapTargetsHit =
        !abandoned && traps && traps->TrapCount >= 1 && counted.speedTrapTargetsHit == traps->TrapCount;
    stats.DraftSeconds = static_cast<float>(counted.draftTicks) * kDraftTick;
    stats.TopSpeedKmh = player ? player->raceTopSpeedKmh : 0;
    stats.PeakPatientBpm = delivery && delivery->subType == DeliverySubType::Ambulance ? RoundToInt(delivery->PeakBpm()) : 0;
    stats.RiskScore = played.GameMode() == GameMode::RiskScore && score ? score->TotalScore() : 0;
    stats.DrivenKm = RaceRunRecorder::TakeLastClosedRunDrivenKm();
    stats.DeliveryUndamaged = delivery && delivery->lowestCondition >= delivery->startCondition;
    return stats;
}

void ChallengeEventBridge::ReportRace(bool abandoned) {
    const RunningRace counted = std::exchange(race, std::nullopt).value_or(RunningRace{NewEventId("race")});
    const Ref<ReferenceManager_RacingSystem> scene = ReferenceManager_RacingSystem::Instance();
    if (!scene) return;
    const Ref<Race_SO_Base> played = scene->activeRaceVariablesHolder->PlayedRace;
    const Ref<CarDatabase_SO> car = scene->activeRaceVariablesHolder->SelectedCarDatabase();
    if (!played || !car) return;
    if (played->raceCategoryListHolder && played->raceCategoryListHolder->isTest) return;

    using enum RaceFinishedChallengeEvent::Outcome;
    RaceFinishedChallengeEvent finished;
    finished.EventId = counted.eventId;
    finished.outcome = abandoned ? Abandoned : played->IsAllObjectivesSuccess() ? Won : Lost;
    finished.GameModeId = EnumName(played->GameMode());
    if (played->raceCategoryListHolder) finished.RaceCategoryId = EnumName(played->raceCategoryListHolder->raceCategory);
    finished.CarId = car->id;
    finished.CarClassId = EnumName(car->CarClass());
    if (const auto delivery = played->GetObjectiveByType<DeliveryObjective>())
        finished.DeliverySubTypeId = EnumName(delivery->subType);
    finished.Stats = StatsOf(counted, *scene, abandoned);
    runtime.Process(finished);
    RaceReported(finished, *played);
}

// --- outside of races too ---

void ChallengeEventBridge::OnCurrencyEarn(LocalCurrencyType type, double amount, const AnalyticItemSource& source) {
    if (!IsEarned(source)) return;
    CurrencyEarnedChallengeEvent earned;
    earned.EventId = NewEventId("currency");
    earned.CurrencyTypeId = EnumName(type);
    earned.Amount = amount;
    runtime.Process(earned);
}

void ChallengeEventBridge::OnCarUpgraded(const Ref<CarDatabase_SO>& car, CarUpgradeType type) {
    if (!car) return;
    CarUpgradedChallengeEvent upgraded;
    upgraded.EventId = NewEventId("upgrade");
    upgraded.CarId = car->id;
    upgraded.CarClassId = EnumName(car->CarClass());
    upgraded.UpgradeTypeId = EnumName(type);
    runtime.Process(upgraded);
}
