#include "ui/race/hud/modes/risk_score_hud.h"

#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/events/hubs.h"
#include "foundation/sounds/audio_player_ui.h"
#include "foundation/types/sounds.h"
#include "race/objectives/objectives.h"
#include "race/scoring/risk_score_controller.h"
#include "ui/race/hud/modes/risk_score_combo_badge.h"
#include "ui/race/hud/modes/risk_score_source_toast.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(RiskScoreHudController) {
    FIELD(scoreSlider);
    FIELD(currentScoreText);
    FIELD(targetScoreText);
    FIELD(badge);
    FIELD(toast);
    FIELD(comboFlyIcon).MayBeEmpty();
    FIELD(comboFlyPoolSize);
    FIELD(comboFlyGap);
    FIELD(comboFlyPopDuration);
    FIELD(comboFlyHoldDuration);
    FIELD(comboFlyDuration);
}

void RiskScoreHudController::FirstInit() {
    ElementBaseUpdate::FirstInit();
    riskScoreObjective = PlayedObjective<RiskScoreObjective>();
    if (!riskScoreObjective) return object->SetActive(false);
    CreateFlyIconPool();
    SetScore(riskScoreObjective->currentScore);
}

void RiskScoreHudController::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    if (!riskScoreObjective) return;
    subscriptions.Add(InGameHub::OnRiskScoreComboHit, Bind<&RiskScoreHudController::OnRiskScoreComboHit>(this));
    badge->OnEnableInit();
    toast->OnEnableInit();
}

void RiskScoreHudController::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    if (!riskScoreObjective) return;
    subscriptions.Clear();
    for (FlyIcon& icon : flyIcons) icon.Stop();
    badge->OnDisableInit();
    toast->OnDisableInit();
}

void RiskScoreHudController::UpdateInit(float deltaTime) {
    if (!riskScoreObjective) return;
    const Ref<RiskScoreController> controller = RiskScoreController::Instance();
    SetScore(controller ? controller->TotalScore() : riskScoreObjective->currentScore);
    toast->UpdateInit(deltaTime);
    badge->UpdateInit(deltaTime);
}

void RiskScoreHudController::SetScore(float score) {
    const float target = riskScoreObjective->TargetScore();
    scoreSlider->Set(target > 0 ? Clamp01(score / target) : 0);
    const int whole = RoundToInt(score);
    if (std::exchange(shownCurrentScore, whole) != whole) currentScoreText->SetText(std::to_string(whole));
    SetTargetScore(target);
}

void RiskScoreHudController::SetTargetScore(float target) {
    const int whole = RoundToInt(target);
    if (std::exchange(shownTargetScore, whole) != whole) targetScoreText->SetText(Format("/ {0}", whole));
}

void RiskScoreHudController::OnRiskScoreComboHit(InGameBonusType source, int gained, bool drivesCombo) {
    toast->OnSourceHit(source, gained);
    if (!drivesCombo) return;
    if (flyIcons.empty()) badge->StepComboBadge();
    else FlyComboIcon();
}

void RiskScoreHudController::CreateFlyIconPool() {
    if (!comboFlyIcon) return;
    comboFlyIcon->object->SetActive(false);
    for (int i = 0; i < comboFlyPoolSize; ++i) {
        const Ref<RectTransform> rect = i == 0 ? comboFlyIcon : Clone(comboFlyIcon, comboFlyIcon->Parent());
        rect->SetSiblingIndex(comboFlyIcon->SiblingIndex() + i);
        flyIcons.push_back({rect});
    }
}

void RiskScoreHudController::FlyIcon::Stop() {
    if (sequence) std::exchange(sequence, nullptr)->Kill();
    rect->object->SetActive(false);
}

void RiskScoreHudController::FlyComboIcon() {
    FlyIcon& icon = *std::ranges::min_element(flyIcons, {}, [](const FlyIcon& it) { return it.IsFlying() ? it.StartTime : -1; });
    icon.Stop();
    icon.StartTime = Time::Now();
    const Ref<RectTransform> rect = icon.rect;
    rect->object->SetActive(true);
    rect->SetAnchoredPosition(toast->EndOfText() + Vector2{comboFlyGap + rect->Size().x / 2, 0});
    if (const Ref<Graphic> comboFlyIconTint = rect->GetInChildren<Graphic>()) comboFlyIconTint->SetColor(badge->NextColor());

    icon.sequence = NewSequence();
    icon.sequence->Append(TweenScale(rect.Get(), 1, comboFlyPopDuration)->From(Vector3::Zero())->SetEase(Ease::OutBounce));
    icon.sequence->AppendInterval(comboFlyHoldDuration);
    const Vector2 goal = badge->Get<RectTransform>()->AnchoredPosition();
    icon.sequence->Append(TweenAnchoredPosition(rect, goal, comboFlyDuration)->SetEase(Ease::InCubic));
    icon.sequence->Join(TweenScale(rect.Get(), 0.6f, comboFlyDuration)->SetEase(Ease::InCubic));
    icon.sequence->BindTo(this)->Then([this, rect] {
        rect->object->SetActive(false);
        badge->StepComboBadge();
    });
    AudioPlayerUI_SO::Instance()->Play(UiSound::RiskScoreFlame);
}
