#include "race/scoring/risk_score_controller.h"

#include "career/constants/race_constants.h"
#include "foundation/events/hubs.h"
#include "race/scoring/in_race_bonus_controller_base.h"

DESCRIBE(RiskScoreController) {
    FIELD(seriousCrashMinPlayerSpeedKmh);
    FIELD(maxMultiplier);
    FIELD(comboDuration);
    FIELD(debugLogs);
}

namespace {
[[clang::no_destroy]] Ref<RiskScoreController> liveRiskScore;
}

Ref<RiskScoreController> RiskScoreController::Instance() { return liveRiskScore; }
void RiskScoreController::Awake() { liveRiskScore = this; }
void RiskScoreController::OnDestroy() { Deactivate(); }

void RiskScoreController::Activate() {
    if (std::exchange(isActive, true)) return;
    activatedTime = Time::Now();
    subscriptions.Add(InGameHub::OnPlayerCrash, Bind<&RiskScoreController::OnPlayerCrash>(this));
    subscriptions.Add(InGameHub::OnInRaceBonusAwarded, Bind<&RiskScoreController::OnInRaceBonusAwarded>(this));
}

void RiskScoreController::Deactivate() {
    if (!std::exchange(isActive, false)) return;
    subscriptions.Clear();
    if (debugLogs) LogBreakdown();
}

void RiskScoreController::OnInRaceBonusAwarded(Ref<InRaceBonusController_Base> bonus, int points) {
    if (!bonus->FeedsRiskScore) return;
    const RiskScoreComboSource* source = RaceConstants_SO::Instance()->inRaceBonus.TryGetRiskScoreSource(bonus->BonusType());
    if (!source) return;
    if (source->drivesCombo) RegisterComboHit(source->bonusType, points);
    else RegisterPassiveHit(source->bonusType, points);
}

void RiskScoreController::RegisterComboHit(InGameBonusType source, int points) {
    const int multiplier = std::exchange(currentMultiplier, std::min(currentMultiplier + 1, maxMultiplier));
    const int gained = points * multiplier;
    comboActive = true;
    comboTimer = comboDuration;
    bankScore += gained;
    Record(source, gained, multiplier);
    InGameHub::RiskScoreComboHit(source, gained, true);
    if (debugLogs)
        LogInfo(Format("[RiskScore] {0} {1} x{2} = +{3} bank={4} sıradaki x{5}", source, points, multiplier, gained, bankScore,
                       currentMultiplier));
}

void RiskScoreController::RegisterPassiveHit(InGameBonusType source, int points) {
    const int gained = points * currentMultiplier;
    if (comboActive) bankScore += gained;
    else bankedTotal += static_cast<float>(gained);
    Record(source, gained, currentMultiplier);
    InGameHub::RiskScoreComboHit(source, gained, false);
}

void RiskScoreController::Update() {
    if (!isActive || !comboActive) return;
    comboTimer -= Time::Delta();
    if (comboTimer <= 0) FinishCombo();
}

void RiskScoreController::OnPlayerCrash(CrashInfo crash) {
    if (!RaceConstants_SO::Instance()->crash.IsSerious(crash.DeltaVKmh) || crash.PlayerSpeedKmh < seriousCrashMinPlayerSpeedKmh)
        return;
    FinishCombo();
    ++crashResets;
}

// Its points are kept either way: a crash costs only the multiplier.
void RiskScoreController::FinishCombo() {
    comboActive = false;
    comboTimer = 0;
    LastComboMultiplier = std::exchange(currentMultiplier, 1);
    LastComboScore = static_cast<float>(std::exchange(bankScore, 0));
    bankedTotal += LastComboScore;
}

void RiskScoreController::Record(InGameBonusType source, int gained, int multiplier) {
    SourceStatistics& statistics = sources[source];
    ++statistics.hits;
    statistics.gained += gained;
    statistics.maxMultiplier = std::max(statistics.maxMultiplier, multiplier);
}

void RiskScoreController::LogBreakdown() const {
    std::string text = Format("[RiskScore] TOPLAM {0:F0} süre {1:F1} sn, ciddi çarpışma {2}", TotalScore(),
                              Time::Now() - activatedTime, crashResets);
    for (const auto& [source, it] : sources)
        text += Format("\n  {0}: {1} vuruş, +{2} (vuruş başı ort. {3:F0}), max x{4}", source, it.hits, it.gained,
                       static_cast<double>(it.gained) / it.hits, it.maxMultiplier);
    LogInfo(text);
}
